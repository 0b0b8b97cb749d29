/*
 * Turns drawings into image files by loading each one into a browser page and taking a screenshot.
 * draw goes through the pictures one by one: a still is reduced and written as it is, while an
 * address ending in .gif sends its frames to animate. The programs pngquant and convert have to be
 * installed.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { Page } from 'playwright-core'
import { launchBrowser } from '../../tests/run.ts'
import { document, type Picture, type Pictures } from './shapes.ts'

const ROOT = 'public/static'

/**
 * The viewport takes the size of the picture, so the screenshot holds nothing else, and areas
 * without paint stay transparent.
 */
async function render(page: Page, { width, height }: Picture, drawing: string) {
  await page.setViewportSize({ width, height })
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${document(width, height, drawing)}`)
  return page.screenshot({ omitBackground: true })
}

/** Fewer colours make a picture three times smaller, and nobody sees it. */
const reduce = (png: Buffer) => execFileSync('pngquant', ['--speed', '1', '--strip', '--floyd=0.5', '--quality', '60-85', '-'], { input: png })

/** Half transparent edges don't exist in a GIF: they are blended with white. */
function animate(frames: Buffer[], file: string, forever: boolean) {
  const folder = mkdtempSync(join(tmpdir(), 'frames-'))
  // Each frame becomes a colour layer flattened on white plus a mask from its alpha, cut at 8%, so
  // a pixel is either opaque or clear.
  const stills = frames.flatMap((frame, i) => {
    const still = join(folder, `${i}.png`)
    writeFileSync(still, frame)
    return [
      '(',
      '(',
      still,
      '-background',
      'white',
      '-compose',
      'Over',
      '-flatten',
      ')',
      '(',
      still,
      '-alpha',
      'extract',
      '-threshold',
      '8%',
      ')',
      '-compose',
      'CopyOpacity',
      '-composite',
      ')',
    ]
  })
  // The delay counts hundredths of a second, so 6 shows each frame for 0.06 seconds.
  execFileSync('convert', [
    '-dispose',
    'Background',
    '-delay',
    '6',
    '-loop',
    forever ? '0' : '1',
    ...stills,
    '-layers',
    'OptimizeFrame',
    '-colors',
    '32',
    file,
  ])
  rmSync(folder, { recursive: true })
}

export async function draw(pictures: Pictures) {
  const browser = await launchBrowser()
  const page = await browser.newPage()
  for (const [address, picture] of Object.entries(pictures)) {
    const file = join(ROOT, address)
    mkdirSync(dirname(file), { recursive: true })
    const frames: Buffer[] = []
    // One page serves all frames, so they have to be rendered in turn.
    for (const drawing of [picture.drawing].flat()) frames.push(await render(page, picture, drawing))
    if (file.endsWith('.gif')) animate(frames, file, picture.forever ?? false)
    else writeFileSync(file, reduce(frames[0]))
  }
  await browser.close()
}
