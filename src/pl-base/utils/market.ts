import { launchApp, openUrl, system } from '@/kit/device'

/** The address of an app's page in the app store of each phone maker. */
const markets: Record<string, string> = {
  xiaomi: 'mimarket://details?id=',
  huawei: 'appmarket://details?id=',
  oppo: 'oppomarket://details?packagename=',
  vivo: 'vivomarket://details?id=',
  samsung: 'samsungapps://ProductDetail/',
}
/** For all other phones, and for phones whose app store does not open. */
const webMarket = 'https://a.app.qq.com/o/simple.jsp?pkgname='

/** Opens an app's page in the phone's app store. In a browser, it does nothing. */
export async function gotoMarket({ iosAppStoreId, androidPkgName }: { iosAppStoreId?: string, androidPkgName?: string }): Promise<void> {
  if (system.platform === 'ios')
    return void (iosAppStoreId ? await launchApp(`itms-apps://itunes.apple.com/cn/app/id${iosAppStoreId}`) : console.error('iosAppStoreId is required'))
  if (system.platform !== 'android')
    return
  if (!androidPkgName)
    return console.error('androidPkgName is required')
  const market = markets[system.brand.toLowerCase()]
  if (!market || !await launchApp(market + androidPkgName))
    await openUrl(webMarket + androidPkgName)
}
