import { consultationPictures } from './consultations.ts'
import { interfacePictures } from './interface.ts'
import { draw } from './render.ts'
import { seedPictures } from './seeds.ts'
import { soundReminder } from './sound.ts'

// Draws the app's pictures (and plays its reminder) anew: npx tsx scripts/pictures/draw.ts [part of an address]
// Needs pngquant and ImageMagick (apt-get install pngquant imagemagick).

const [wanted = ''] = process.argv.slice(2)
const pictures = { ...interfacePictures, ...consultationPictures, ...seedPictures }
await draw(Object.fromEntries(Object.entries(pictures).filter(([address]) => address.includes(wanted))))
if ('audio/reminder.mp3'.includes(wanted)) soundReminder()
