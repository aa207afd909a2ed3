import type { BrowserContext } from 'playwright-core'
import { existsSync } from 'node:fs'
import process from 'node:process'
import { chromium } from 'playwright-core'

const debians = '/usr/bin/chromium-headless-shell'

export function launch() {
  return chromium.launch({
    executablePath: process.env.CHROMIUM || (existsSync(debians) ? debians : undefined),
    args: ['--disable-quic', '--disable-background-networking', '--disable-component-update', '--disable-sync', '--autoplay-policy=no-user-gesture-required', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  })
}

export const phone = {
  viewport: { width: 375, height: 812 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  // Not the customers' time zone: the app must show China's time everywhere.
  timezoneId: 'America/New_York',
}

/** The introduction would cover the home page. */
export function skipIntroduction(context: BrowserContext) {
  return context.addInitScript(() => {
    if (location.protocol.startsWith('http') && window === top)
      localStorage.setItem('_AI_CUSTOMER_GUIDE', 'false')
  })
}

export async function withStatusBar(context: BrowserContext): Promise<BrowserContext> {
  await context.addInitScript(() => {
    const leaveRoom = () => document.documentElement.style.setProperty('--safe-area-inset-top', '44px')
    document.addEventListener('readystatechange', leaveRoom, { once: true })
  })
  return context
}

export const demo = { phone: '13600002085', code: '123456', password: 'Sonvera2026' }
