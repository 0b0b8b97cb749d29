/** The path of a picture that an advert, a frame or the feed names: most of them from the base server's own folder. */
export const shopPicture = (path = '') => (!path || /^https?:|^\/(static|files)\/|Vitanest\//.test(path) ? path : `/Vitanest/${path.replace(/^\//, '')}`)
