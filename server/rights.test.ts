import { expect, it } from 'vitest'
import { detailApi } from '@/api/audio'
import { listApi } from '@/api/recordingList'
import { asUser } from './asUser'

it('opens every recording that a list shows, and none for a stranger', async () => {
  const [chen, stranger] = [await asUser('13600002085'), await asUser('13600002112', '504')]
  const { content = [] } = await chen(listApi, { page: 1, size: 10 })
  expect(content.length).toBeGreaterThan(0)
  for (const { id } of content) {
    expect(await chen(detailApi, { id })).toMatchObject({ id })
    await expect(stranger(detailApi, { id })).rejects.toMatchObject({ data: null })
  }
})
