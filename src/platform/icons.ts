/** Where the drawing of a glyph lies, for `<use>`. The names stand in icons.json. */
export const iconAddress = (glyph: string) => `/static/icons.svg#${glyph}`
