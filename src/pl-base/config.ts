import { manifest } from './manifest'

interface Servers { pellow: string, log: string, track: string, share?: string, webrtcWS: string, oss: string }

const product = { production: 'https://api.sonvera.example', test: 'https://api.test.sonvera.example', development: 'https://api.dev.sonvera.example' }
const maker = { production: 'https://maker.sonvera.example', test: 'https://maker.test.sonvera.example' }
const data = { production: 'https://data.sonvera.example', test: 'https://data.test.sonvera.example' }
const web = { production: 'https://app.sonvera.example/h5/#/', test: 'https://app.test.sonvera.example/h5/#/', development: 'https://web.dev.sonvera.example/h5/#/' }
const images = 'https://img.sonvera.example'
const signalling = (server: string) => `${server.replace('https', 'wss')}/signaling-server/ws`

/** Where each environment's servers are. Put the real addresses here. */
const servers: Record<string, Servers> = {
  default: {
    pellow: product.development,
    log: maker.production,
    track: data.test,
    share: web.development,
    webrtcWS: signalling(maker.test),
    oss: images,
  },
  prod: {
    pellow: product.production,
    log: maker.production,
    track: data.production,
    share: web.production,
    webrtcWS: signalling(maker.production),
    oss: images,
  },
  test: {
    pellow: product.test,
    log: maker.test,
    track: data.test,
    share: web.test,
    webrtcWS: signalling(maker.test),
    oss: images,
  },
  dev: {
    pellow: product.development,
    log: maker.test,
    track: data.test,
    share: web.development,
    webrtcWS: signalling(maker.test),
    oss: images,
  },
  /** The local back end answers at the app's own address. */
  local: { pellow: '', log: '', track: '', webrtcWS: '', oss: '/files' },
}

const env = import.meta.env.VITE_SONVERA_ENV || 'local'
const addresses = servers[env] ?? servers.default!

export const appConfig = {
  env,
  ...addresses,
  appName: manifest.name,
  docPrivacy: `${addresses.oss}/docs/privacy.html`,
  docService: `${addresses.oss}/docs/service.html`,
  logo: `${import.meta.env.BASE_URL}logo.svg`,
  /** The picture of a new chat group. */
  groupAvatar: `${addresses.oss}/faces/group.svg`,
  recordNumber: '沪ICP备2026000000号-1A',
  sourcePlatform: 'SONVERA',
  developType: '',
}
