import process from 'node:process'
import { manifest } from '../src/pl-base/manifest'

/** What a plugin, or the app itself, needs in the Android and iOS projects. */
export interface Needs {
  /** The oldest Android version (API level) that the plugin supports. */
  minSdk?: number
  permissions?: string[]
  /** Elements of the Android manifest: directly in it, in the application, in the main activity. */
  manifest?: string[]
  application?: string[]
  activity?: string[]
  /** Entries of the iOS property list. If several plugins need the same list, their entries are joined. */
  plist?: Record<string, string | string[]>
  /** Rights that Apple has to give the app, in the same form. */
  entitlements?: Record<string, string | string[]>
  /** The schemes that open the app. */
  schemes?: string[]
}

const NOTHING: Needs = {}
const CAMERA = '修改用户和修改头像时从相机图片作为用户头像和相册内容'
const ALBUM = '修改用户和修改相册时从相册选择图片作为用户头像和相册内容'
const SAVE = '下载图片内容到相册'
const MICROPHONE = '为了正常使用录音功能，我们需要您的授权使用麦克风'
const LOCATION = '销售顾问连接工牌，点击开始接待的功能'

const wechat = 'ee.forgr.plugin.capacitor_wechat.WechatResponseActivity'
const foreground = 'io.capawesome.capacitorjs.plugins.foregroundservice'

/** Every plugin of package.json, with what the app needs for it, according to its documentation and source code. */
export const pluginNeeds: Record<string, Needs> = {
  '@aparajita/capacitor-secure-storage': NOTHING,
  '@capacitor-community/bluetooth-le': {
    // Without the flag, Android finds no badges until the app may know the phone's location.
    manifest: ['<uses-permission android:name="android.permission.BLUETOOTH_SCAN" android:usesPermissionFlags="neverForLocation" />'],
    permissions: ['BLUETOOTH', 'BLUETOOTH_ADMIN', 'BLUETOOTH_CONNECT'],
    plist: {
      NSBluetoothAlwaysUsageDescription: '为了通过蓝牙操作工牌配置，我们需要打开蓝牙功能',
      NSBluetoothPeripheralUsageDescription: '为了通过蓝牙操作工牌配置，我们需要打开蓝牙功能',
    },
  },
  '@capacitor-community/media': { plist: { NSPhotoLibraryUsageDescription: ALBUM, NSPhotoLibraryAddUsageDescription: SAVE } },
  '@capacitor/app': {
    activity: [`<intent-filter><action android:name="android.intent.action.VIEW" /><category android:name="android.intent.category.DEFAULT" /><category android:name="android.intent.category.BROWSABLE" /><data android:scheme="${manifest.scheme}" /></intent-filter>`],
    schemes: [manifest.scheme],
  },
  '@capacitor/app-launcher': {
    manifest: [`<queries><package android:name="${manifest.sisterPackage}" /></queries>`],
    plist: { LSApplicationQueriesSchemes: [manifest.sisterScheme] },
  },
  '@capacitor/barcode-scanner': { minSdk: 26, permissions: ['CAMERA'], plist: { NSCameraUsageDescription: CAMERA } },
  '@capacitor/browser': NOTHING,
  '@capacitor/camera': {
    permissions: ['CAMERA'],
    manifest: ['camera', 'camera.autofocus'].map(name => `<uses-feature android:name="android.hardware.${name}" android:required="false" />`),
    plist: { NSCameraUsageDescription: CAMERA, NSPhotoLibraryUsageDescription: ALBUM, NSPhotoLibraryAddUsageDescription: SAVE },
  },
  '@capacitor/clipboard': NOTHING,
  '@capacitor/device': NOTHING,
  // Up to Android 10, the plugin downloads no files without these permissions.
  '@capacitor/file-transfer': { permissions: ['READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE'] },
  '@capacitor/file-viewer': NOTHING,
  '@capacitor/filesystem': NOTHING,
  '@capacitor/geolocation': {
    permissions: ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'],
    plist: { NSLocationWhenInUseUsageDescription: LOCATION, NSLocationAlwaysAndWhenInUseUsageDescription: LOCATION },
  },
  '@capacitor/haptics': { permissions: ['VIBRATE'] },
  '@capacitor/keyboard': NOTHING,
  '@capacitor/local-notifications': NOTHING,
  '@capacitor/network': { permissions: ['ACCESS_NETWORK_STATE'] },
  '@capacitor/preferences': NOTHING,
  '@capacitor/push-notifications': {
    // Otherwise Firebase registers the phone at the first start, before its user has agreed to the privacy policy. The plugin turns this on when it asks for the push token.
    application: ['<meta-data android:name="firebase_messaging_auto_init_enabled" android:value="false" />'],
    entitlements: { 'aps-environment': 'development' },
  },
  '@capacitor/screen-orientation': NOTHING,
  '@capacitor/share': NOTHING,
  '@capacitor/splash-screen': NOTHING,
  '@capawesome-team/capacitor-android-foreground-service': {
    permissions: ['FOREGROUND_SERVICE', 'FOREGROUND_SERVICE_MICROPHONE', 'WAKE_LOCK'],
    application: [
      `<receiver android:name="${foreground}.NotificationActionBroadcastReceiver" />`,
      // When the user swipes the app away, the recording ends. Its notice must disappear, too.
      `<service android:name="${foreground}.AndroidForegroundService" android:foregroundServiceType="microphone" android:stopWithTask="true" />`,
    ],
  },
  '@capawesome/capacitor-badge': NOTHING,
  '@capgo/capacitor-audio-recorder': {
    permissions: ['RECORD_AUDIO', 'FOREGROUND_SERVICE', 'FOREGROUND_SERVICE_MICROPHONE', 'WAKE_LOCK'],
    plist: { NSMicrophoneUsageDescription: MICROPHONE, UIBackgroundModes: ['audio'] },
  },
  // From Android 14 on, the plugin's service ends the app if the second permission is missing.
  '@capgo/capacitor-media-session': { permissions: ['FOREGROUND_SERVICE', 'FOREGROUND_SERVICE_MEDIA_PLAYBACK'], plist: { UIBackgroundModes: ['audio'] } },
  '@capgo/capacitor-speech-recognition': {
    permissions: ['RECORD_AUDIO'],
    plist: { NSMicrophoneUsageDescription: MICROPHONE, NSSpeechRecognitionUsageDescription: '快速语音输入，实时语音转写功能' },
    // Android hides the speech recogniser from apps without this entry.
    manifest: ['<queries><intent><action android:name="android.speech.RecognitionService" /></intent></queries>'],
  },
  '@capgo/capacitor-wechat': {
    manifest: ['<queries><package android:name="com.tencent.mm" /></queries>'],
    // WeChat sends its answers to a class with this name in the app's own package.
    application: [
      `<activity android:name="${wechat}" android:exported="false" android:launchMode="singleTask" android:theme="@android:style/Theme.Translucent.NoTitleBar" />`,
      `<activity-alias android:name="\${applicationId}.wxapi.WXEntryActivity" android:targetActivity="${wechat}" android:exported="true"><intent-filter><action android:name="android.intent.action.VIEW" /><category android:name="android.intent.category.DEFAULT" /></intent-filter></activity-alias>`,
    ],
    plist: { LSApplicationQueriesSchemes: ['weixin', 'weixinULAPI', 'weixinURLParamsAPI'] },
    schemes: process.env.SONVERA_WECHAT_ID ? [process.env.SONVERA_WECHAT_ID] : [],
    entitlements: process.env.SONVERA_WECHAT_LINK ? { 'com.apple.developer.associated-domains': [`applinks:${new URL(process.env.SONVERA_WECHAT_LINK).hostname}`] } : {},
  },
  'capacitor-native-settings': NOTHING,
}

/** Permissions and entries that no plugin needs. */
export const appNeeds: Needs = {
  permissions: ['ACCESS_WIFI_STATE', 'CALL_PHONE', 'CHANGE_NETWORK_STATE', 'CHANGE_WIFI_STATE', 'FLASHLIGHT', 'GET_ACCOUNTS', 'MODIFY_AUDIO_SETTINGS', 'MOUNT_UNMOUNT_FILESYSTEMS', 'READ_LOGS', 'READ_PHONE_STATE', 'WRITE_SETTINGS'],
  plist: {
    CFBundleDisplayName: manifest.name,
    CFBundleShortVersionString: manifest.versionName,
    CFBundleVersion: String(manifest.versionCode),
    // The language of what iOS itself shows in the app, such as the camera.
    CFBundleDevelopmentRegion: manifest.locale,
    NSUserTrackingUsageDescription: '请放心，开启权限不会获取您在其他站点的隐私信息，该权限仅用于标识设备并保障服务安全与提示浏览体验。',
  },
}
