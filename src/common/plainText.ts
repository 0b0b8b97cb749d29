/** The words of a text that may hold markup. */
export const plainText = (markup = '') => new DOMParser().parseFromString(markup, 'text/html').body.textContent ?? ''
