import type { StoredFile } from '@/api/file'
import { getFileUrlsByIds, getFileUrlsByResourceFileIds } from '@/api/file'

interface PictureIds { ftr_pictures?: string[], resource_pictures?: string[] }

/** The pictures that an answer names: files of the app, and of the project's library. */
export async function imgIdsToUrls({ ftr_pictures: own = [], resource_pictures: library = [] }: PictureIds): Promise<StoredFile[]> {
  return [
    ...own.length ? await getFileUrlsByIds(own) ?? [] : [],
    ...library.length ? await getFileUrlsByResourceFileIds({ ids: library }) ?? [] : [],
  ]
}

/** Links named after a film become the film. Neither part holds a further "[": else a text full of them would be read from each one to its end. */
export function videoTransform(text: string) {
  return text.replace(/\[[^[\]\n]*\.mp4\]\(([^)[\n]*)\)/g, (_, url) =>
    `<video width="100%" height="240" controls style="background-color: #999"><source src="${url}" type="video/mp4"></video>`)
}

/** Files stand in an answer by their ids; those that nobody knows stay as written. */
export function resourceTransform(text: string, pictures: StoredFile[]) {
  return videoTransform(text).replace(/(?:ftr|resource)_file:\/\/([\w-]+)/g, (link, id) =>
    pictures.find(picture => String(picture.id) === id)?.url ?? link)
}
