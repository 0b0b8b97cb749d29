/*
 * Pins down which cards `roleCards` offers for a list of roles.
 */
import { expect, test } from 'vitest'
import { roleCards } from './roles'

test('the role cards show each kind once, pharmacists beside doctors, and nothing that the app does not know', () => {
  const cards = (...ids: string[]) => roleCards(ids.map(id => ({ id }))).map(({ id, orgId, roleName }) => [id, orgId, roleName].join(' ').trim())
  expect(cards('NORMAL')).toEqual([])
  // The second DOCTOR is a duplicate and ADMIN has no look. `join` writes a missing orgId as
  // nothing, hence two spaces.
  expect(cards('DOCTOR', 'PHARMACIST', 'DOCTOR', 'ADMIN', 'NORMAL')).toEqual(['DOCTOR  医生', 'DOCTOR PHARMACIST 药师', 'NORMAL  患者'])
  expect(roleCards([{ id: 'DOCTOR', orgId: 'PHARMACIST' }, { id: 'SELLER' }])[0]).toMatchObject({ id: 'DOCTOR', orgId: 'PHARMACIST', name: '药师角色' })
})
