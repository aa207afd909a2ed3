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
} as const

export const androidPermissions = [
  'FOREGROUND_SERVICE',
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'ACCESS_NETWORK_STATE',
  'ACCESS_WIFI_STATE',
  'BLUETOOTH',
  'BLUETOOTH_ADMIN',
  'BLUETOOTH_CONNECT',
  'BLUETOOTH_SCAN',
  'CALL_PHONE',
  'CAMERA',
  'CHANGE_NETWORK_STATE',
  'CHANGE_WIFI_STATE',
  'FLASHLIGHT',
  'GET_ACCOUNTS',
  'MODIFY_AUDIO_SETTINGS',
  'MOUNT_UNMOUNT_FILESYSTEMS',
  'READ_LOGS',
  'READ_PHONE_STATE',
  'RECORD_AUDIO',
  'VIBRATE',
  'WAKE_LOCK',
  'WRITE_SETTINGS',
]

/** Why the app uses something, as iOS shows it when it asks. */
export const iosUsageTexts = {
  NSPhotoLibraryUsageDescription: '修改用户和修改相册时从相册选择图片作为用户头像和相册内容',
  NSPhotoLibraryAddUsageDescription: '下载图片内容到相册',
  NSCameraUsageDescription: '修改用户和修改头像时从相机图片作为用户头像和相册内容',
  NSMicrophoneUsageDescription: '为了正常使用录音功能，我们需要您的授权使用麦克风',
  NSBluetoothAlwaysUsageDescription: '为了通过蓝牙操作工牌配置，我们需要打开蓝牙功能',
  NSBluetoothPeripheralUsageDescription: '为了通过蓝牙操作工牌配置，我们需要打开蓝牙功能',
  NSUserTrackingUsageDescription: '请放心，开启权限不会获取您在其他站点的隐私信息，该权限仅用于标识设备并保障服务安全与提示浏览体验。',
}
