import process from 'node:process'
import { manifest } from './src/pl-base/manifest'

export default {
  appId: process.env.SONVERA_APP_ID ?? 'example.sonvera.app',
  appName: manifest.name,
  webDir: 'dist',
  // On iPhones the page ends above the keyboard by itself; a window that shrinks as well would leave a gap.
  plugins: {
    Keyboard: { resize: 'none' },
    // A picture that fades would end the app, or stay, on Androids where somebody leaves it during the start and comes back.
    SplashScreen: { launchAutoHide: false, launchFadeOutDuration: 0 },
    // Dark letters, also while the phone is in its dark mode: the app's pages stay light.
    SystemBars: { style: 'LIGHT' },
    CapacitorWechat: { appId: process.env.SONVERA_WECHAT_ID, universalLink: process.env.SONVERA_WECHAT_LINK },
  },
}
