import type { Page } from 'playwright-core'
import { Buffer } from 'node:buffer'
import { expect, it } from 'vitest'
import { expectErrors, goTo, holdRequests, openSignedIn, topPage, useApp, waitForTopPage } from './app'
import { demo } from './browser'

useApp()

const chen = { phone: '13600002085', chatId: 'im-101' }
const manager = { phone: '13600002104', chatId: 'im-104' }
const LIST = '/pages/message/index'
const GROUP = '/pages/messageChat/index?type=GROUP&chatId=701'
const chatWith = ({ chatId }: typeof chen) => `/pages/messageChat/index?type=C2C&chatId=${chatId}`

const PICTURE = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAQAAAACCAIAAADwyuo0AAAAEElEQVR4nGNgYPiPjBhwcgDnGQf5tBI0vAAAAABJRU5ErkJggg==', 'base64')

async function sendText(page: Page, text: string) {
  await page.getByLabel('消息', { exact: true }).fill(text)
  await page.getByRole('button', { name: '发送', exact: true }).click()
}

it('delivers texts, pictures and voice messages to a colleague immediately', async () => {
  const [mine, theirs] = await Promise.all([openSignedIn(chatWith(manager), chen.phone), openSignedIn(chatWith(chen), manager.phone)])

  // Connects again, as after a change of project. If the earlier connection stayed, messages would arrive twice.
  await theirs.evaluate(() => (globalThis as any).ftr.im.connect())
  await sendText(mine, '<b>三点</b>见')
  await theirs.getByText('<b>三点</b>见').waitFor()
  expect(await theirs.getByText('<b>三点</b>见').count()).toBe(1)

  // The connection breaks while the picture is loading.
  expectErrors('net::ERR_FAILED')
  await theirs.route('**/files/uploads/**', route => route.abort(), { times: 1 })
  const answer = await holdRequests(mine, '**/chat/upload*')
  const chooser = mine.waitForEvent('filechooser')
  await mine.getByRole('button', { name: '图片' }).click()
  await (await chooser).setFiles({ name: 'plan.heic', mimeType: 'image/heic', buffer: PICTURE })
  await mine.getByRole('progressbar').waitFor()
  await answer()
  const picture = theirs.locator('img[src*="/files/uploads/"]')
  await picture.waitFor()
  // Not every phone can show the HEIC picture that the user has chosen, so the app sends a JPEG.
  expect(await picture.evaluate(async (image: HTMLImageElement) => (await (await fetch(image.src)).blob()).type)).toBe('image/jpeg')
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(4)
  await mine.getByRole('progressbar').waitFor({ state: 'detached' })

  // In Firefox, `mimeType` is empty after a recorder has stopped.
  await mine.evaluate(() => void Object.defineProperty(MediaRecorder.prototype, 'mimeType', { value: '' }))
  await mine.getByRole('button', { name: '语音', exact: true }).click()
  const press = async () => {
    await mine.getByRole('button', { name: '按住说话' }).hover()
    await mine.mouse.down()
    await mine.locator('.tabler-icon-waveform').waitFor()
  }
  // Nothing is sent if the user slides up before letting go.
  await press()
  await mine.mouse.move(180, 400)
  await mine.getByText('松开取消发送').waitFor()
  await mine.mouse.up()
  await press()
  await mine.waitForTimeout(1200)
  await mine.mouse.up()
  const voices = theirs.getByRole('button', { name: '播放语音' })
  await expect.poll(() => voices.count()).toBe(3)
  await voices.nth(0).click()
  await theirs.getByRole('button', { name: '暂停' }).waitFor()
  await voices.nth(0).click()
  await expect.poll(() => theirs.getByRole('button', { name: '暂停' }).count()).toBe(1)
  expect(await voices.first().textContent()).toContain('12')
  // Sound stops when the user begins to record a voice message.
  await theirs.getByRole('button', { name: '语音', exact: true }).click()
  await theirs.getByRole('button', { name: '按住说话' }).click()
  await expect.poll(() => theirs.getByRole('button', { name: '暂停' }).count()).toBe(0)
  // The field moves down when it gets the focus.
  await theirs.getByLabel('消息', { exact: true }).dblclick()
  expect(await theirs.evaluate(() => document.activeElement?.ariaLabel)).toBe('消息')
  // After the chat has closed, a headset has nothing to play.
  await goTo(theirs, LIST)
  await waitForTopPage(theirs, LIST)
  expect(await theirs.evaluate(() => (globalThis as any).ftr.appData.plAudioCtx.src)).toBe('')
})

it('also sends the word that the input method is still composing', async () => {
  const page = await openSignedIn(GROUP, chen.phone)
  const field = page.getByLabel('消息', { exact: true })
  await field.pressSequentially('客户想看')
  const browser = await page.context().newCDPSession(page)
  await browser.send('Input.imeSetComposition', { text: 'VR', selectionStart: 2, selectionEnd: 2 })
  await page.getByRole('button', { name: '发送' }).click()
  await page.getByText('客户想看VR', { exact: true }).waitFor()
  expect(await field.inputValue()).toBe('')
})

it('keeps the focus in the message field after the user looks at another tab', async () => {
  const page = await openSignedIn(GROUP, chen.phone)
  const field = page.getByLabel('消息', { exact: true })
  await field.fill('客户电话是')
  await page.evaluate(async () => {
    for (const hidden of [true, false]) {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
      await new Promise(requestAnimationFrame)
    }
  })
  await page.keyboard.type('139')
  expect(await field.inputValue()).toBe('客户电话是139')
})

it('shows no focus ring in the chat list after the user has typed and gone back', async () => {
  const page = await openSignedIn(LIST, chen.phone)
  await page.getByText('云栖江湾销售一组').first().tap()
  await page.getByLabel('消息', { exact: true }).tap()
  await page.keyboard.type('a')
  await page.goBack()
  await waitForTopPage(page, LIST)
  expect(await page.locator('[role=link]:focus').evaluate(row => getComputedStyle(row).outlineStyle)).toBe('none')
})

it('highlights a mention in the group and the list, and keeps each message in its conversation', async () => {
  const [mine, theirs] = await Promise.all([openSignedIn(GROUP, chen.phone), openSignedIn(LIST, manager.phone)])
  for (const name of ['许静宜', '周启明']) {
    await mine.getByRole('button', { name: '提醒成员' }).click()
    await mine.getByRole('dialog').getByRole('button', { name }).click()
  }
  await mine.keyboard.type('VR请看一下')
  await goTo(mine, chatWith(manager))
  expect(await mine.getByPlaceholder('发送给 周启明').inputValue()).toBe('')
  // A half-written message is still there after a restart and a change of project, with the people whom it mentions.
  await goTo(mine, '/pages/estateSwitch/index')
  await mine.getByRole('button', { name: '禾景天境' }).click()
  await mine.waitForURL(url => !url.hash.includes('estateSwitch'))
  await goTo(mine, GROUP)
  await waitForTopPage(mine, '/pages/messageChat/index')
  await mine.reload()
  const field = mine.getByLabel('消息', { exact: true })
  // In Safari, the Enter key that accepts a suggestion of the input method looks like this. It must not send the message.
  await field.dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  expect(await field.inputValue()).toContain('VR请看一下')
  await field.press('Enter')
  expect(await mine.getByText('@周启明', { exact: true }).getAttribute('class')).toContain('text-brand')
  await theirs.getByText('[有人@我]').waitFor()

  const chat = theirs.locator('[data-path="/pages/messageChat/index"]')
  await goTo(theirs, chatWith(chen))
  await chat.getByLabel('消息', { exact: true }).waitFor()
  await sendText(mine, '说给大家')
  await mine.getByText('说给大家').waitFor()
  await goTo(mine, chatWith(manager))
  await mine.getByPlaceholder('发送给 周启明').fill('说给你')
  await mine.keyboard.press('Enter')
  await chat.getByText('说给你').waitFor()
  expect(await chat.getByText('说给大家').count()).toBe(0)
})

it('notifies only the new member when a mention is replaced by someone with the same name', async () => {
  const [other, meant] = await Promise.all(['13600002102', '13600002103'].map(phone => openSignedIn(LIST, phone))) as [Page, Page]
  await goTo(meant, '/pl-base/pages/userInfo/index')
  await meant.getByText('用户姓名').click()
  await meant.getByPlaceholder('请输入内容').fill('周启航')
  await meant.getByRole('button', { name: '保存' }).click()
  await meant.getByRole('dialog').waitFor({ state: 'hidden' })
  await goTo(meant, LIST)

  const page = await openSignedIn(GROUP, chen.phone)
  const namesakes = page.getByRole('dialog').getByRole('button', { name: '周启航' })
  await page.getByRole('button', { name: '提醒成员' }).click()
  await namesakes.first().click()
  // When the name is deleted up to the "@", the app offers the members again.
  for (const _ of '周启航 ')
    await page.keyboard.press('Backspace')
  await namesakes.last().click()
  await page.keyboard.type('来一下')
  await page.keyboard.press('Enter')
  await meant.getByText('[有人@我] 陈婉清: @周启航 来一下', { exact: true }).waitFor()
  await other.getByText('陈婉清: @周启航 来一下', { exact: true }).waitFor()
})

it('shows unread messages in the list and on the tab until they are read', async () => {
  const [jiang, lin] = await Promise.all([openSignedIn('/pages/messageChat/index?type=C2C&chatId=im-112', '13600002111'), openSignedIn(LIST, '13600002112')])
  const dot = () => lin.evaluate(() => (globalThis as any).ftr.globalData.getMenuDot().message)
  const row = lin.getByRole('listitem').filter({ hasText: '江涛' })
  await lin.getByText('管理层日报').waitFor()
  await sendText(jiang, '第一句')
  await sendText(jiang, '第二句')
  await row.getByText('2', { exact: true }).waitFor()
  expect(await dot()).toBe(true)

  await row.click()
  await lin.locator('[data-path="/pages/messageChat/index"]').getByText('第二句').waitFor()
  await expect.poll(dot).toBe(false)
  await lin.goBack()
  await waitForTopPage(lin, LIST)
  expect(await row.textContent()).toMatch(/^江涛/)

  // A message that was missed while the chat lay beneath another page stays unread.
  await row.click()
  await lin.getByRole('button', { name: '更多' }).click()
  await waitForTopPage(lin, '/pages/addressBook/userDetail')
  await lin.context().setOffline(true)
  await sendText(jiang, '第三句')
  const connection = lin.waitForEvent('websocket')
  await lin.context().setOffline(false)
  await (await connection).waitForEvent('framereceived', ({ payload }) => String(payload).includes('messageList'))
  await lin.waitForTimeout(300)
  expect(await dot()).toBe(true)
})

it('removes the dot from the tab also if the messages are read without the list', async () => {
  const page = await openSignedIn(LIST, '13600002106')
  const dot = page.getByRole('button', { name: '有新消息 消息' })
  await dot.waitFor()
  await page.getByRole('button', { name: '客户', exact: true }).click()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await goTo(page, '/pages/messageChat/index?type=C2C&chatId=bot-reception')
  await topPage(page).getByText('工牌电量不足').waitFor()
  await topPage(page).getByRole('button', { name: '返回' }).click()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await dot.waitFor({ state: 'detached' })
})

it('counts messages as read that reach the open chat while it connects again', async () => {
  const [mine, theirs] = await Promise.all([openSignedIn(LIST, chen.phone), openSignedIn(chatWith(chen), '13600002105')])
  // So tall that the chat also asks for older messages as soon as one arrives.
  await mine.setViewportSize({ width: 375, height: 1500 })
  const row = mine.getByRole('listitem').filter({ hasText: '沈立' })
  await row.click()
  await mine.getByRole('button', { name: '沈立 查看资料' }).last().waitFor()
  await mine.context().setOffline(true)
  await sendText(theirs, '电梯里错过的')
  await mine.context().setOffline(false)
  await topPage(mine).getByText('电梯里错过的').waitFor()
  await mine.goBack()
  await waitForTopPage(mine, LIST)
  await expect.poll(() => row.textContent()).toMatch(/^沈立/)
})

it('opens the right page from each button of a message card', async () => {
  const page = await openSignedIn(GROUP, chen.phone)
  await page.getByRole('button', { name: '开始接待' }).click()
  await waitForTopPage(page, '/plapp-aicard/receive/index')
  // The page first shows its guide, then offers to pin itself.
  for (const greeting of [page.getByRole('button', { name: '下一步' }), page.getByRole('dialog', { name: '添加置顶' })]) {
    await greeting.waitFor()
    await page.goBack()
    await greeting.waitFor({ state: 'hidden' })
  }
  await page.goBack()
  await waitForTopPage(page, '/pages/messageChat/index')
  await page.getByRole('button', { name: '查看客户' }).click()
  await waitForTopPage(page, '/plapp-customer/detail/index')
})

it('refers users to the settings in a browser that offers no notifications', async () => {
  const page = await openSignedIn(LIST)
  await page.evaluate(() => Reflect.deleteProperty(window, 'Notification'))
  await page.getByRole('button', { name: '去设置' }).click()
  await page.getByText('请到系统或浏览器的设置中更改').waitFor()
})

it('updates the times in the open chat list when a new day begins', async () => {
  const page = await openSignedIn(LIST, manager.phone)
  await page.clock.install()
  await page.reload()
  const time = page.locator('time').first()
  const before = await time.textContent()
  await page.clock.fastForward('24:00:00')
  await expect.poll(() => time.textContent()).not.toBe(before)
})

it('takes the chat offline when the account signs in on another device', async () => {
  const first = await openSignedIn(chatWith(manager), chen.phone)
  await openSignedIn(LIST, chen.phone)
  await first.getByText('您已离线，请重启应用').waitFor()
  await first.getByRole('button', { name: '返回' }).click()
  await waitForTopPage(first, '/plapp-customer/customer/index')
})

it('shows every message in both windows of a browser, whichever window sent it', async () => {
  const theirs = await openSignedIn(chatWith(chen), manager.phone)
  const first = await openSignedIn(chatWith(manager), chen.phone)
  const second = await first.context().newPage()
  // The history takes longer than a new message, so it does not contain that message.
  await second.routeWebSocket(/\/chat\/socket/, (near) => {
    near.connectToServer().onMessage(text => void setTimeout(() => near.send(text), text.includes('messageList') ? 1000 : 0))
  })
  await second.goto(first.url())
  await second.getByLabel('消息', { exact: true }).waitFor()
  await sendText(theirs, '五点见')
  await second.getByText('五点见').waitFor()
  await sendText(second, '好的，五点')
  await first.getByText('好的，五点').waitFor()
  expect(await second.getByText('好的，五点').count()).toBe(1)
})

/** From now on, a message between the page and the chat server takes 0.8 s each way. `cut` breaks the connection. */
async function slowConnection(page: Page) {
  const connection = { cut: () => {}, isDown: false }
  await page.routeWebSocket(/\/chat\/socket/, (near) => {
    if (connection.isDown)
      return void near.close()
    let isOpen = true
    const far = near.connectToServer()
    const later = (send: () => void) => void setTimeout(() => isOpen && send(), 800)
    near.onMessage(text => later(() => far.send(text)))
    far.onMessage(text => later(() => near.send(text)))
    connection.cut = () => {
      isOpen = false
      far.close()
      near.close()
    }
  })
  await page.reload()
  return connection
}

it('shows both users the same messages in the same order over a slow, interrupted connection', async () => {
  const [mine, theirs] = await Promise.all([openSignedIn(chatWith(manager), chen.phone), openSignedIn(chatWith(chen), manager.phone)])
  const [connection] = await Promise.all([slowConnection(mine), slowConnection(theirs)])
  const words = (page: Page) => page.locator('p').filter({ hasText: /^第.句$/ }).allTextContents()
  const has = (page: Page, text: string) => expect.poll(() => words(page), { timeout: 15000 }).toContain(text)

  // The first message is sent before the chat's history has loaded.
  await sendText(mine, '第一句')
  await has(theirs, '第一句')
  await Promise.all([sendText(mine, '第二句'), sendText(theirs, '第三句')])
  await Promise.all([has(mine, '第三句'), has(theirs, '第二句')])

  // The server gets this message, but its answer is lost.
  await sendText(mine, '第四句')
  await has(theirs, '第四句')
  connection.isDown = true
  // The app may still send something before it hears that the connection is gone.
  expectErrors('WebSocket is already in CLOSING')
  connection.cut()
  await sendText(mine, '第五句')
  await sendText(theirs, '第六句')
  await mine.getByRole('button', { name: '重新发送' }).last().waitFor()
  await mine.reload()
  await mine.getByText('点击重试').waitFor()
  connection.isDown = false
  await mine.getByText('点击重试').click()
  await has(mine, '第六句')
  await mine.getByRole('button', { name: '重新发送' }).click()
  await has(theirs, '第五句')

  await expect.poll(() => mine.getByRole('button', { name: '重新发送' }).count()).toBe(0)
  expect(await words(mine)).toEqual(await words(theirs))
  expect((await words(mine)).toSorted()).toEqual(['第一句', '第三句', '第二句', '第五句', '第六句', '第四句'])
})

it('marks a message that the chat server refuses, and sends it again on a tap', async () => {
  const page = await openSignedIn(chatWith(manager), chen.phone)
  let refuses = true
  await page.routeWebSocket(/\/chat\/socket/, (near) => {
    const far = near.connectToServer()
    near.onMessage((text) => {
      const { id, name } = JSON.parse(String(text))
      if (refuses && name === 'sendMessage')
        near.send(JSON.stringify({ id, code: '1', data: null }))
      else
        far.send(text)
    })
  })
  await page.reload()
  await page.getByLabel('消息', { exact: true }).waitFor()
  await sendText(page, '六点见')
  const again = page.getByRole('button', { name: '重新发送' })
  await again.waitFor()
  refuses = false
  await again.click()
  await again.waitFor({ state: 'detached' })
  await page.getByText('六点见').waitFor()
})

it('shows a message as sent if only the answer was lost, also when the user sends it again', async () => {
  const page = await openSignedIn(chatWith(manager), chen.phone)
  let connect = () => {}
  let untilTapped: Promise<void> | undefined
  await page.routeWebSocket(/\/chat\/socket/, (near) => {
    const far = near.connectToServer()
    let isLost = false
    near.onMessage(async (text) => {
      if (!untilTapped && String(text).includes('"sendMessage"')) {
        isLost = true
        untilTapped = new Promise(resolve => connect = resolve)
      }
      else {
        await untilTapped
      }
      far.send(text)
    })
    far.onMessage(text => isLost ? near.close() : near.send(text))
  })
  await page.reload()
  await page.getByLabel('消息', { exact: true }).waitFor()
  await sendText(page, '七点见')
  await page.getByRole('button', { name: '重新发送' }).click()
  connect()
  await page.waitForTimeout(500)
  expect(await page.locator('.animate-spin').count()).toBe(0)
})

it('leaves the chat for the login page when the password is reset on another device', async () => {
  expectErrors('status of 401')
  const phone = '13600002106'
  const page = await openSignedIn(chatWith(chen), phone)
  await page.getByLabel('消息', { exact: true }).waitFor()
  const post = async (path: string, data: object) => (await page.request.post(new URL(path, page.url()).href, { data })).json()
  const { data: { token } } = await post('/auth/password/reset:prepare', { phone })
  await post('/auth/password/reset:confirm2', { token, code: demo.code, password: demo.password })
  await waitForTopPage(page, '/pl-base/pages/login/smsLogin')
})

it('keeps a message that could not be sent, and sends it once on retry', async () => {
  const [mine, theirs] = await Promise.all([openSignedIn(chatWith(manager), chen.phone), openSignedIn(chatWith(chen), manager.phone)])
  await mine.context().setOffline(true)
  await sendText(mine, '地铁里写的')
  const again = mine.getByRole('button', { name: '重新发送' })
  await again.waitFor()
  await mine.context().setOffline(false)
  await expect.poll(async () => {
    await again.click({ timeout: 500 }).catch(() => {})
    return again.count()
  }).toBe(0)
  await theirs.getByText('地铁里写的').waitFor()
  expect(await theirs.getByText('地铁里写的').count()).toBe(1)
})

it('keeps an unsent message after a reload, even if the iPhone has closed the database', async () => {
  const page = await openSignedIn(chatWith(manager), chen.phone)
  await page.evaluate(() => {
    const { transaction } = IDBDatabase.prototype
    IDBDatabase.prototype.transaction = function (...parameters) {
      IDBDatabase.prototype.transaction = transaction
      this.close()
      return this.transaction(...parameters)
    }
  })
  await page.context().setOffline(true)
  await sendText(page, '电梯里写的')
  await page.getByRole('button', { name: '重新发送' }).waitFor()
  await page.context().setOffline(false)
  // The message is shown as failed some milliseconds before it is stored.
  await page.waitForTimeout(500)
  await page.reload()
  await page.getByText('电梯里写的').waitFor()
})

it('offers a retry, not an empty page, while the chat is not connected', async () => {
  const page = await openSignedIn(undefined, manager.phone)
  const im = (deed: 'destroy' | 'connect') => page.evaluate(deed => (globalThis as any).ftr.im[deed](), deed)
  const open = (address: string) => page.evaluate(address => (globalThis as any).ftr.tools.redirectTab(address), address)
  const again = page.getByText('加载失败，点击重试')
  await im('destroy')
  await open('/pages/messageChat/searchUserList?groupID=701&memberCount=4')
  await again.waitFor()
  await open(GROUP)
  await again.waitFor()
  await im('connect')
  await page.getByLabel('消息', { exact: true }).waitFor()
})

it('draws only part of a conversation of 5,000 messages, and keeps the scroll position', async () => {
  const page = await openSignedIn('/pages/messageChat/index?type=C2C&chatId=im-105', chen.phone)
  await page.getByText('贷款政策有更新').last().waitFor()
  const seen = await page.evaluate(async () => {
    const area = document.querySelector('.flex-col-reverse')!
    const scrollTo = async (top: number) => {
      while (area.scrollTop !== top) {
        area.scrollTop = top
        await new Promise(resolve => setTimeout(resolve, 30))
      }
    }
    const inTheMiddle = async () => {
      let text = ''
      while (!text) {
        await new Promise(resolve => setTimeout(resolve, 30))
        text = document.elementFromPoint(187, 400)!.textContent
      }
      return text
    }
    await scrollTo(-3000)
    const before = await inTheMiddle()
    let mostElements = 0
    for (let top = -3000; top > -100000; top -= 1000) {
      await scrollTo(top)
      mostElements = Math.max(mostElements, area.querySelectorAll('*').length)
    }
    await scrollTo(-3000)
    return { before, after: await inTheMiddle(), mostElements }
  })
  expect(seen.after).toBe(seen.before)
  expect(seen.mostElements).toBeLessThan(2000)

  await page.getByRole('button', { name: '沈立 查看资料' }).first().dispatchEvent('click')
  await waitForTopPage(page, '/pages/addressBook/userDetail')
  await page.goBack()
  await waitForTopPage(page, '/pages/messageChat/index')
  expect(await page.evaluate(() => document.elementFromPoint(187, 400)!.textContent)).toBe(seen.before)
})
