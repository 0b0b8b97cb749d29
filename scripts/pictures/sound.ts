import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'

const NOTES = [
  { pitch: 659.26, at: 0 },
  { pitch: 783.99, at: 0.18 },
  { pitch: 1046.5, at: 0.36 },
  { pitch: 783.99, at: 0.9 },
  { pitch: 1046.5, at: 1.08 },
]

/** A struck bell: its tone and a soft octave above, which fade quickly. */
const bell = ({ pitch, at }: (typeof NOTES)[number]) =>
  `gte(t,${at})*(1-exp(-400*(t-${at})))*exp(-5*(t-${at}))*(0.26*sin(2*PI*${pitch}*(t-${at}))+0.07*sin(4*PI*${pitch}*(t-${at})))`

/** The reminder that sounds again and again while someone waits; it ends in a moment of silence. */
export function soundReminder() {
  mkdirSync('public/static/audio', { recursive: true })
  const tune = `aevalsrc='${NOTES.map(bell).join('+')}':d=2.6:s=44100,afade=t=out:st=2.2:d=0.4`
  execFileSync('ffmpeg', [
    '-loglevel',
    'error',
    '-y',
    '-f',
    'lavfi',
    '-i',
    tune,
    '-ac',
    '1',
    '-b:a',
    '64k',
    '-map_metadata',
    '-1',
    'public/static/audio/reminder.mp3',
  ])
}
