/*
 * Turns the browser's callback geolocation into a promise: a WGS84 fix comes out as GCJ-02, a
 * failure as a UserError that tells a refused permission from the rest.
 */
import gcoord from 'gcoord'
import { UserError } from './userError'

export interface Position {
  longitude: number
  latitude: number
}

/** The phone's position in GCJ-02. */
export const currentPosition = () =>
  new Promise<Position>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => {
        // gcoord takes and gives longitude first.
        const [longitude, latitude] = gcoord.transform([coords.longitude, coords.latitude], gcoord.WGS84, gcoord.GCJ02)
        resolve({ longitude, latitude })
      },
      error => reject(new UserError(error.code === error.PERMISSION_DENIED ? '未获得定位权限' : '定位失败')),
      { timeout: 10_000, maximumAge: 60_000 },
    ),
  )
