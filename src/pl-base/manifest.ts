/** What the app says of itself; the phone packages are made from the same record. */
export const manifest = {
  name: 'Sonvera',
  versionName: '1.0.2',
  versionCode: 2,
  locale: 'zh-Hans',
  scheme: 'ipellow',
}
