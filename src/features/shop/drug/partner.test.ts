/*
 * Encrypts one text twice with a fresh key and undoes the RSA by hand, so that the padding can be
 * inspected.
 */
import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import { expect, test } from 'vitest'
import { encrypted } from './partner'

test('only the partner reads which drug is looked at', async () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 1024 })
  const text = '{"drugCode":"g15"}'
  const secrets = await Promise.all([text, text].map(one => encrypted(one, publicKey.export({ type: 'spki', format: 'der' }).toString('base64'))))
  expect(secrets[0]).not.toBe(secrets[1])
  for (const secret of secrets) {
    const block = privateDecrypt({ key: privateKey, padding: constants.RSA_NO_PADDING }, Buffer.from(secret, 'base64'))
    // The search starts at 2 to pass the leading 0; 18 bytes of text put the separator at 127 - 18
    // = 109.
    expect([block.length, ...block.subarray(0, 2), block.indexOf(0, 2), block.subarray(block.indexOf(0, 2) + 1).toString()]).toEqual([128, 0, 2, 127 - text.length, text])
  }
})
