import { open } from './stack'

/** Shows a document of the file server. */
export const openDocument = (address: string, title?: string) => open('phone/document', { address, title })
