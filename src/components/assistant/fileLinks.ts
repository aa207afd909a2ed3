import type { StoredFile } from '@/api/file'
import { getFileUrlsByIds, getFileUrlsByResourceFileIds } from '@/api/file'

interface PictureIds { ftr_pictures?: string[], resource_pictures?: string[] }

/** The pictures that an answer names: files of the app, and of the project's library. */
export async function imgIdsToUrls({ ftr_pictures: appPictures = [], resource_pictures: library = [] }: PictureIds): Promise<StoredFile[]> {
  return [
    ...appPictures.length ? await getFileUrlsByIds(appPictures) ?? [] : [],
    ...library.length ? await getFileUrlsByResourceFileIds({ ids: library }) ?? [] : [],
  ]
}

/** Replaces a link with a video player, if its text is the name of an .mp4 file. The pattern allows no "[" inside, so that it stays fast in a text with many of them. */
export function replaceVideoLinks(text: string) {
  return text.replace(/\[[^[\]\n]*\.mp4\]\(([^)[\n]*)\)/g, (_, url) =>
    `<video width="100%" height="240" controls style="background-color: #999"><source src="${url}" type="video/mp4"></video>`)
}

/** Replaces the file ids in an answer with the addresses of the files. Unknown ids stay as they are. */
export function replaceFileIds(text: string, pictures: StoredFile[]) {
  return replaceVideoLinks(text).replace(/(?:ftr|resource)_file:\/\/([\w-]+)/g, (link, id) =>
    pictures.find(picture => String(picture.id) === id)?.url ?? link)
}
