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

/** A jump into another app, or to its store page when the phone lacks it. A browser stays where it is. */
export function createAppSchemaJumpFn(app: AppJump) {
  return async ({ schema }: { schema: string }): Promise<void> => {
    const missing = system.platform === 'android' && !await hasApp(app.pname)
    if (system.platform !== 'web' && (missing || !await launchApp(schema)))
      await openMarket(app)
  }
}

/** The sister app: "pellow://" leads back to it, a query to one of its customers. Put its real store pages here. */
export const corvaneAppSchemaJump = createAppSchemaJumpFn({
  pname: 'com.fentaro.pellow',
  iosMarketUrl: 'itms-apps://itunes.apple.com/app/id0000000000',
  androidMarketUrl: 'https://maker.sonvera.example/#/download?isFixedUrl=true&appId=113&apkType=ANDROID',
})
