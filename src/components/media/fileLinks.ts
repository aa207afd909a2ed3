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

/** A link whose text is the name of a film becomes a player. The pattern allows no "[" inside, so that a text with many of them is still read quickly. */
export function replaceVideoLinks(text: string) {
  return text.replace(/\[[^[\]\n]*\.mp4\]\(([^)[\n]*)\)/g, (_, url) =>
    `<video width="100%" height="240" controls style="background-color: #999"><source src="${url}" type="video/mp4"></video>`)
}

/** Answers name files by their ids, which are replaced by addresses here. Unknown ids stay as they are. */
export function replaceFileIds(text: string, pictures: StoredFile[]) {
  return replaceVideoLinks(text).replace(/(?:ftr|resource)_file:\/\/([\w-]+)/g, (link, id) =>
    pictures.find(picture => String(picture.id) === id)?.url ?? link)
}
