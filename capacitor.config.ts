import process from 'node:process'
import { manifest } from './src/pl-base/manifest'

export default {
  appId: process.env.SONVERA_APP_ID ?? 'example.sonvera.app',
  appName: manifest.name,
  webDir: 'dist',
  // On iPhones, the app itself ends the page above the keyboard. If the window became shorter, too, there would be a gap.
  plugins: {
    Keyboard: { resize: 'none' },
    // The start screen must not fade out. Some Androids would close the app, or keep showing the start screen, if the user leaves during the start and comes back.
    SplashScreen: { launchAutoHide: false, launchFadeOutDuration: 0 },
    // Dark text in the system's bars, also in the phone's dark mode: the app's pages stay light.
    SystemBars: { style: 'LIGHT' },
    CapacitorWechat: { appId: process.env.SONVERA_WECHAT_ID, universalLink: process.env.SONVERA_WECHAT_LINK },
  },
}
