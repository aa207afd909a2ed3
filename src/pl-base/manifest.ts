/** What the app says of itself; the phone packages are made from this file too. */
export const manifest = {
  name: 'Sonvera',
  versionName: '1.0.2',
  versionCode: 2,
  locale: 'zh-Hans',
  /** Links of this scheme open the app. */
  scheme: 'ipellow',
  /** The maker's other app, which ours may open. */
  sisterScheme: 'pellow',
  sisterPackage: 'com.fentaro.pellow',
} as const
