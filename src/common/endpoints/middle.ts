// The middle platform.
export const idCardOCR = '/MiddlePlatform/api/tx/idCardOCR'
