import gcoord from 'gcoord'
import { currentPosition, type Position } from '@/platform/position'

// The phone and its maps speak GCJ-02, the servers BD-09.

export function gcj02tobd09(position: Position): Position {
  const [longitude, latitude] = gcoord.transform([Number(position.longitude), Number(position.latitude)], gcoord.GCJ02, gcoord.BD09)
  return { longitude, latitude }
}

export function bd09togcj02(position: Position): Position {
  const [longitude, latitude] = gcoord.transform([Number(position.longitude), Number(position.latitude)], gcoord.BD09, gcoord.GCJ02)
  return { longitude, latitude }
}

/** The phone's position as the servers want it. */
export const getLocation = async () => gcj02tobd09(await currentPosition())
