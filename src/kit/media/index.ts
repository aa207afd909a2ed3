export { saveToAlbum } from './album'
export { capture, MOST_POINTS } from './capture'
export { pickImage } from './pick'
export { previewImages } from './preview'
