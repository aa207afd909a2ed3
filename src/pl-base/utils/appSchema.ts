import { hasApp, launchApp, openUrl, system } from '@/kit/device'

interface AppJump {
  /** Package name on Android. */
  pname: string
  iosMarketUrl: string
  androidMarketUrl: string
}

export function openMarket({ iosMarketUrl, androidMarketUrl }: Pick<AppJump, 'iosMarketUrl' | 'androidMarketUrl'>) {
  return system.platform === 'android' ? openUrl(androidMarketUrl) : launchApp(iosMarketUrl)
}

/** Returns a function that opens another app, or its store page if the app is not installed. In a browser, it does nothing. */
export function createAppSchemaJumpFn(app: AppJump) {
  return async ({ schema }: { schema: string }): Promise<void> => {
    const missing = system.platform === 'android' && !await hasApp(app.pname)
    if (system.platform !== 'web' && (missing || !await launchApp(schema)))
      await openMarket(app)
  }
}

/** Opens the sister app. "pellow://" alone returns to it, and with a query it opens one of its customers. Put the real addresses of the app's store pages here. */
export const corvaneAppSchemaJump = createAppSchemaJumpFn({
  pname: 'com.fentaro.pellow',
  iosMarketUrl: 'itms-apps://itunes.apple.com/app/id0000000000',
  androidMarketUrl: 'https://maker.sonvera.example/#/download?isFixedUrl=true&appId=113&apkType=ANDROID',
})
