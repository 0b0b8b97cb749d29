import { open } from './stack'

/** Shows a document of the file server, which is saved under its own name unless it has one for people. */
export const openDocument = (address: string, title?: string, name?: string) => open('phone/document', { address, title, name })
