import type { HttpOptions } from '@capacitor/core'
import type { Answer, Request, Upload } from './network'
import { CapacitorHttp } from '@capacitor/core'
import { dataUrlOf } from './files'

/** How long an upload may take to connect. On an iPhone, this also limits pauses in the transfer, which could otherwise last ten minutes. */
const CONNECT_MS = 60000

/** Phone plugins accept binary data only as base64. */
export const toBase64 = async (blob: Blob) => (await dataUrlOf(blob)).split(',')[1] ?? ''

/** Lets the phone send the request instead of the web view, which would refuse answers without CORS headers. */
async function sendNatively(options: HttpOptions): Promise<Answer> {
  try {
    const { status, data } = await CapacitorHttp.request(options)
    return { status, data }
  }
  catch (error) {
    // The error's `code` names an exception of the phone. It is left out, because callers would treat it as a code from the server.
    throw new Error((error as Error).message)
  }
}

/** Sends the data as text: an iPhone's bridge does not send objects that hold reactive values, and reports no error. */
export function send({ url, method, headers, data, timeout }: Request): Promise<Answer> {
  return sendNatively({ url, method, data: JSON.stringify(data), headers: { 'Content-Type': 'application/json', ...headers }, connectTimeout: timeout, readTimeout: timeout })
}

export async function upload({ url, file, field, form = {}, headers }: Upload): Promise<Answer> {
  const content = { key: field, value: await toBase64(await file.slice(0, file.size)), type: 'base64File', contentType: file.type, fileName: file.name }
  const data = [...Object.entries(form).map(([key, value]) => ({ key, value, type: 'string' })), content]
  return sendNatively({ url, method: 'POST', data, dataType: 'formData', connectTimeout: CONNECT_MS, headers: { ...headers, 'Content-Type': 'multipart/form-data' } })
}

/** Without a content type the bridge would send no body. */
export async function putPart(url: string, part: Blob, headers?: Record<string, string>): Promise<Answer> {
  return sendNatively({ url, method: 'PUT', data: await toBase64(part), dataType: 'file', connectTimeout: CONNECT_MS, headers: { 'Content-Type': 'application/octet-stream', ...headers } })
}
