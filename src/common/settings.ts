// Where the servers live and what is agreed with them. `npm run build` takes each value from `.env.local` or the environment,
// under its name with the prefix VITE_; without one the app works with the local server beside it.

/** What the build was given (`scripts/settings.ts`). */
declare const SETTINGS: Record<string, string | undefined>
const given = typeof SETTINGS === 'undefined' ? {} : SETTINGS
const setting = (name: string, local: string) => given[name] || local

/** Scheme and host of the base server; empty for the server that the app itself comes from. */
export const baseRoot = setting('BASE_ROOT', '')
export const signalRoot = setting('SIGNAL_ROOT', baseRoot)
/** The root whose documents the about page shows, also when the app runs against another base server. */
export const productionRoot = setting('PRODUCTION_ROOT', baseRoot)
export const agreementRoot = setting('AGREEMENT_ROOT', productionRoot)

/** Shared with the servers: 309 decimal digits that end every signed text. */
export const signingSalt = setting('SIGNING_SALT', '8402719365'.repeat(31).slice(0, 309))

export const liveSystemCode = setting('LIVE_SYSTEM_CODE', '00000000000000000000000000000001')
export const liveSystemSecret = setting('LIVE_SYSTEM_SECRET', '00000000000000000000000000000002')
/** With what the codes of WeChat begin. */
export const weixinQrPrefix = setting('WEIXIN_QR_PREFIX', 'http://weixin.qq.com/')
/** The chain's mini program, where its mall is. */
export const miniProgramId = setting('MINI_PROGRAM_ID', 'gh_000000000001')

/** The enterprise whose internet hospital the app belongs to. */
export const enterpriseId = setting('ENTERPRISE_ID', '1')

export const appName = 'com.vzk.vitanest'
export const appVersion = '6.012'
/** The version as the user reads it. */
export const versionText = baseRoot === productionRoot ? appVersion : `（测试）${appVersion}`
export const deepLinkPrefix = 'vitanest://com.vzk.vitanest'
export const shareUrl = `${baseRoot}/pages/share/vitanest-share.html`
/** Opens a reminder that was shared. */
export const shareDrugRemindUrl = `${baseRoot}/Vitanest/html/share/pages/drugRemind.html`
export const shareDrugUrl = `${baseRoot}/weixinH5/share/imDrug/index.html`
/** What precedes the page path in a scanned shop code. */
export const thirdLoinPath = `${baseRoot}/MVRX/mobile/remotePresc/pages/vitanest-share.html?path=${deepLinkPrefix}`
export const webScoketUrl = setting('SOCKET_URL', '/ws')
/** Where the chat server is reached. */
export const chatUrl = setting('CHAT_URL', '/im')

/** The region that doctors' certificates name. */
export const serviceProvince = setting('SERVICE_PROVINCE', '江苏省')
export const serviceCity = setting('SERVICE_CITY', '澄江市')

/** The chain's own broadcasts on the live platform. */
export const broadcastsOfChain = setting('BROADCASTS_OF_CHAIN', 'MYZB')
/** The catalogue of the content system that holds the health news. */
export const newsCatalogId = setting('NEWS_CATALOG_ID', '1d1b92b2859c45e197f19df4373b76f5')

export const hotlines = setting('HOTLINES', '400-000-0001,400-000-0002,400-000-0003').split(',')
/** Where patients ask about the drugs that foundations give. */
export const charityHotline = setting('CHARITY_HOTLINE', '400-000-0009')
export const serviceTelephone = setting('SERVICE_TELEPHONE', '400-000-0000')
export const ownerNotice = setting('OWNER_NOTICE', '澄禾健康 版权所有')
export const registrationNumber = setting('REGISTRATION_NUMBER', '备案号：本地演示')

/** Map tiles in GCJ-02, as "https://example.com/{z}/{x}/{y}.png"; without them maps have a plain ground. */
export const mapTiles = setting('MAP_TILES', '')

/** Update packages must be signed with the key that fits this one (P-256, SPKI in base64). */
export const updateKey = setting('UPDATE_KEY', 'MFkwEwYHKoZIzj0CAQYIKoZIzj0DAQcDQgAEMhfQ3lTm0pNIW639ChPJ2LEDVZvpNxIeBegjafyfUAMa9AjbSiUs9CwAYdiVFPL8XmT5d30lTKGkqT0DjsmoHQ==')

/** A partner shop that counts looks at drugs, and its public key (RSA, SPKI in base64); without the key it hears of nothing. */
export const partnerShop = `${setting('PARTNER_SHOP', baseRoot)}/census/jq/getDrugDetails`
export const partnerKey = setting('PARTNER_KEY', '')

/** Where the base service books a visit at a hospital. */
export const bookingUrl = `${baseRoot}/Vitanest/api/app/yuxinlink/toYuxinGuahao`
/** The partner's follow-up site, and the chain's tenant code there. */
export const followUpSite = setting('FOLLOW_UP_SITE', baseRoot)
export const followUpTenant = setting('FOLLOW_UP_TENANT', 'chenghe')
/** The live-broadcast site lies under a path of its own when the app runs against another base server. */
export const liveSite = `${baseRoot === productionRoot ? baseRoot : `${productionRoot}/weixintx`}/weixinH5/vzk-mkbs/index.html`
