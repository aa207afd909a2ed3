export { saveToAlbum } from './album'
export { capture, MAX_PIXELS } from './capture'
export { pickImage } from './pick'
export { previewImages } from './preview'
