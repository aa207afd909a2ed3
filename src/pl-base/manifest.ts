/** The app's name, versions and links. The phone packages are built from this file, too. */
export const manifest = {
  name: 'Sonvera',
  versionName: '1.0.2',
  versionCode: 2,
  locale: 'zh-Hans',
  /** Links of this scheme open the app. */
  scheme: 'ipellow',
  /** The sister app by the same maker, which this app can open. */
  sisterScheme: 'pellow',
  sisterPackage: 'com.fentaro.pellow',
} as const
