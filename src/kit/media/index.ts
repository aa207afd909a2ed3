export { saveToAlbum } from './album'
export { capture } from './capture'
export { pickImage } from './pick'
export { previewImages } from './preview'
