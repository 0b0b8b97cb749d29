import gcoord from 'gcoord'
import { currentPosition, type Position } from '@/platform/device'

// The phone and its maps speak GCJ-02, the servers BD-09.

const convert = (from: typeof gcoord.GCJ02 | typeof gcoord.BD09, to: typeof from) => (position: Position): Position => {
  const [longitude, latitude] = gcoord.transform([Number(position.longitude), Number(position.latitude)], from, to)
  return { longitude, latitude }
}

export const gcj02tobd09 = convert(gcoord.GCJ02, gcoord.BD09)
export const bd09togcj02 = convert(gcoord.BD09, gcoord.GCJ02)

/** The phone's position as the servers want it. */
export const getLocation = async () => gcj02tobd09(await currentPosition())
