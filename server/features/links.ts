/*
 * Answers for three separate things: the code by which a shop signs in, a customer's favourites
 * and pharmacist, and new versions of the app. Codes and the current offer live in this module's
 * memory and are lost on a restart. Both are steered from developer sections: one creates codes,
 * the other picks the release. A code must be caught by a scan before it can be authorized, and
 * the package, its signature and the release notice have to be read under the same offer to fit
 * together.
 */
import { randomInt } from 'node:crypto'
import { getRecentAppVersionInfo, type AppRelease } from '@/common/appUpdate'
import { thirdLoinPath } from '@/common/settings'
import { queryUserFavorPageList } from '@/features/account/api'
import { addFavor, checkUserFavor, delFavor, getUserBingDoctor, getUserFavorCount } from '@/features/links/api'
import { authorizeShopDiagnosisQRCode, catchShopDiagnosisQRCode, type ShopCode } from '@/features/signin/api'
import { answersTo } from '../engines/customers'
import { favouritesFor } from '../engines/favourites'
import { favourites } from '../engines/marks'
import { everybody, type Person } from '../tables/people'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { filled, flag, oneOf, paging, text, type Read } from '../wiring/fields'
import { site } from '../wiring/sites'

// --- the shop's code that signs it in ------------------------------------------------------------

const CODE_MINUTES = 5

/**
 * The state moves from 等待扫码 to 等待确认 and ends at 已登录 or 已拒绝. scannedBy is compared by identity with
 * later callers, so it must hold the person itself and not a copy.
 */
interface OpenCode extends Omit<ShopCode, 'scanUserId'> {
  shopName?: string
  until: number
  state: '等待扫码' | '等待确认' | '已登录' | '已拒绝'
  scannedBy?: Person
}

const shopCodes: OpenCode[] = []

function createCode({ id, shopId = '', shopName }: Person) {
  // The upper bound of randomInt is excluded, so the number always has ten digits. A code lasts 5
  // × 60,000 = 300,000 milliseconds, and the newest stands first in the developer list.
  shopCodes.unshift({ qrcodeSeq: String(randomInt(1e9, 1e10)), shopId, shopUserId: id, shopName, until: Date.now() + CODE_MINUTES * 60_000, state: '等待扫码' })
}

devSection('门店扫码登录', () => [
  {
    text: '生成登录码',
    moves: Object.fromEntries(
      everybody()
        .filter(({ shopId }) => shopId)
        .map(person => [person.shopName ?? '', () => createCode(person)]),
    ),
  },
  ...shopCodes.map(({ qrcodeSeq, shopId, shopUserId, shopName, state, scannedBy }) => ({
    text: `${shopName}　${state}${scannedBy ? `（${scannedBy.userName}）` : ''}　${thirdLoinPath}/pages/thirdLogin/index?qrcodeSeq=${qrcodeSeq}&shopId=${shopId}&shopUserId=${shopUserId}`,
  })),
])

const codeFields = { qrcodeSeq: text, shopId: text, shopUserId: text }

/**
 * Number, shop and user must all match, and a lapsed code is refused with the same words as an
 * unknown one. Both steps call this, so a code scanned in the fourth minute can no longer be
 * confirmed in the sixth.
 */
function openCode({ qrcodeSeq, shopId, shopUserId }: Read<typeof codeFields>) {
  const code = shopCodes.find(code => code.qrcodeSeq === qrcodeSeq && code.shopId === shopId && code.shopUserId === shopUserId)
  return code && code.until > Date.now() ? code : refuse('二维码已失效')
}

answer(catchShopDiagnosisQRCode, codeFields, (param, caller) => {
  const code = openCode(param)
  // The first scan is free. The same person may scan again while confirmation is pending, but
  // someone else, or anyone after the decision, is refused.
  if (code.scannedBy && (code.scannedBy !== caller || code.state !== '等待确认')) refuse('二维码已被使用')
  Object.assign(code, { scannedBy: caller, state: '等待确认' })
})

answer(authorizeShopDiagnosisQRCode, { ...codeFields, scanResult: flag }, (param, caller) => {
  const code = openCode(param)
  // Only the person who scanned may decide, and only once, because the next line moves the state
  // on.
  if (code.scannedBy !== caller || code.state !== '等待确认') refuse('二维码已被使用')
  // Anything but '1' counts as a rejection.
  code.state = param.scanResult === '1' ? '已登录' : '已拒绝'
})

// --- favourites and the customer's own pharmacist ---------------------------------------------------

const favouriteFields = { favObjectId: filled, favoriteType: oneOf('DRUG', 'SHOP', 'ARTICLE') }

answer(checkUserFavor, favouriteFields, (object, { id }) => favourites.has(id, object))
answer(addFavor, favouriteFields, (object, { id }) => favourites.set(id, object, true))
answer(delFavor, favouriteFields, (object, { id }) => favourites.set(id, object, false))
// Counts the same list that queryUserFavorPageList shows, so the two agree; an empty type counts
// everything.
answer(getUserFavorCount, { favoriteType: text }, ({ favoriteType }, caller) => favouritesFor(caller).filter(kept => !favoriteType || kept.favoriteType === favoriteType).length)
answer(queryUserFavorPageList, paging, (query, caller) => pageOf(favouritesFor(caller), query))

answer(getUserBingDoctor, (_, { id }) => {
  // A customer without a pharmacist gets null, not an error.
  const pharmacist = answersTo(id)
  return pharmacist ? { id: `bind-${pharmacist.id}`, doctorUserId: pharmacist.id, doctorName: pharmacist.userName, headImgUrl: pharmacist.headImgUrl } : null
})

// --- new versions of the app --------------------------------------------------------------------------

const PACKAGE = '/updates/6.013.wgt'
/**
 * The signature below is a fixed text made for the package, so changing this content calls for a
 * new signature.
 */
const content = '澄禾健康 资源包 6.013'
/** Made with the private key that fits the app's default setting. */
const signature = 'pya1/4/MySUoLH/n0eK33VxBdBtBiiT/tCKq7ZfWesqApjNYyyS2WN18dmcMhnyVexeDPeqXHCxUwHtRXeBO4Q=='

/**
 * The keys are also the labels in the developer section. The altered package is served with the
 * unchanged signature, which lets the app's check be tried on content that does not fit.
 */
const offers: Record<string, { release: AppRelease; content?: string }> = {
  暂无新版本: { release: { hasNewVersion: '0' } },
  资源包: { release: { hasNewVersion: '1', versionType: 'ALL_RESOURCE', updatePackageUrl: PACKAGE }, content },
  被篡改的资源包: { release: { hasNewVersion: '1', versionType: 'ALL_RESOURCE', updatePackageUrl: PACKAGE }, content: `${content}（已篡改）` },
  完整安装包: { release: { hasNewVersion: '1', versionType: 'PRIMARY_INSTALL', updatePackageUrl: PACKAGE, updatePackageUrlIos: PACKAGE }, content },
}
/**
 * Must be a key of offers, since the answers below look it up at each request; switching takes
 * effect at once.
 */
let offer = '暂无新版本'

devSection('应用更新', () => [{ text: `当前发布：${offer}`, moves: Object.fromEntries(Object.keys(offers).map(name => [name, () => (offer = name)])) }])

answerAnyone(getRecentAppVersionInfo, () => offers[offer].release)
// An offer without content gives an empty body.
site(PACKAGE, () => Buffer.from(offers[offer].content ?? ''))
site(`${PACKAGE}.sig`, () => Buffer.from(signature, 'base64'))
