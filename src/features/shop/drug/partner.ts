import { partnerKey, partnerShop } from '@/common/settings'
import { http } from '@/platform/http'

// A partner shop counts who looks at which drug, and has pictures of some. Which drug it is travels encrypted.

const toNumber = (bytes: Uint8Array) => BigInt(`0x${[...bytes].map(byte => byte.toString(16).padStart(2, '0')).join('')}`)
const fromBase64 = (text: string) => Uint8Array.from(atob(text.replaceAll('-', '+').replaceAll('_', '/')), letter => letter.charCodeAt(0))

function power(base: bigint, exponent: bigint, modulus: bigint) {
  let result = 1n
  for (let square = base % modulus, rest = exponent; rest; square = (square * square) % modulus, rest >>= 1n) if (rest & 1n) result = (result * square) % modulus
  return result
}

/** RSA with the padding of PKCS#1 version 1.5, in base64; browsers have only newer ones. The key is SPKI in base64. */
export async function encrypted(text: string, key: string) {
  const imported = await crypto.subtle.importKey('spki', fromBase64(key), { name: 'RSA-OAEP', hash: 'SHA-256' }, true, ['encrypt'])
  const { n = '', e = '' } = await crypto.subtle.exportKey('jwk', imported)
  const [modulus, content] = [fromBase64(n), new TextEncoder().encode(text)]
  const block = crypto.getRandomValues(new Uint8Array(modulus.length)).map(byte => byte || 1)
  block.set([0, 2])
  block.set([0, ...content], block.length - content.length - 1)
  const secret = power(toNumber(block), toNumber(fromBase64(e)), toNumber(modulus))
    .toString(16)
    .padStart(modulus.length * 2, '0')
  return btoa(String.fromCharCode(...secret.match(/../g)!.map(byte => parseInt(byte, 16))))
}

/** Tells the partner of a look at a drug; answers its pictures of it. */
export async function partnerPictures(drugId: string): Promise<string[]> {
  if (!partnerKey) return []
  const { status, body } = await http(partnerShop, { body: { encryptData: await encrypted(JSON.stringify({ drugCode: drugId }), partnerKey) } })
  const { code, data } = body as { code?: number | string; data?: { drugImage?: { url: string }[] } }
  return status === 200 && Number(code) === 200 ? (data?.drugImage ?? []).map(({ url }) => url) : []
}
