/*
 * Sends named files through uploadAll with a faked file server, and checks which are kept and what
 * the notice says.
 */
import { expect, test, vi } from 'vitest'
import { uploadAll } from './upload'

/**
 * Vitest moves vi.mock above the imports, so the spy its factory uses has to be hoisted too.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/platform/notices', async original => ({ ...(await original<object>()), $simpleToast: toast, loading: () => () => {} }))
vi.mock('@/platform/http', () => ({
  uploadFile: async (_: string, { name }: File) => {
    if (name === 'lost') throw new TypeError('Failed to fetch')
    return { status: 200, body: name === 'large' ? { resultCode: 500, resultMessage: '图片过大' } : { resultCode: 0, data: { attachId: name, realAccessUrl: name } } }
  },
}))

// Places count from 1 in the order given; a lost connection adds no reason.
test.each([
  [['one', 'large', 'lost'], ['one'], '第2、3张图片上传失败：图片过大'],
  [['lost', 'two'], ['two'], '第1张图片上传失败'],
])('pictures that fail are named, with the reason of the server: %j', async (names, kept, text) => {
  const files = await uploadAll(
    names.map(name => new File([], name)),
    '病历',
  )
  expect(files.map(({ attachId }) => attachId)).toEqual(kept)
  expect(toast).toHaveBeenLastCalledWith(text)
})
