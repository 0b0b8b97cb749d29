import type { Role, RoleRecord } from '@/store/records'

/** A role as the server lists it; a pharmacist comes as a role of its own or as a doctor of that kind. */
export type ServerRole = Omit<RoleRecord, 'id'> & { id: string }

export interface RoleCard extends RoleRecord {
  roleName: string
  name: string
  roleImg: string
}

type Look = Pick<RoleCard, 'id' | 'roleName' | 'name'> & { picture: string }

const looks: Record<Role | 'PHARMACIST', Look> = {
  SENDER: { id: 'SENDER', roleName: '配送员', name: '配送角色', picture: 'sender' },
  DOCTOR: { id: 'DOCTOR', roleName: '医生', name: '医生角色', picture: 'doctor' },
  PHARMACIST: { id: 'DOCTOR', roleName: '药师', name: '药师角色', picture: 'doctor' },
  NORMAL: { id: 'NORMAL', roleName: '患者', name: '普通用户', picture: 'patient' },
  SELLER: { id: 'SELLER', roleName: '厂家端', name: '厂家角色', picture: 'seller' },
}

function cardOf(role: ServerRole): RoleCard | undefined {
  const isPharmacist = role.id === 'PHARMACIST' || (role.id === 'DOCTOR' && role.orgId === 'PHARMACIST')
  const look = isPharmacist ? looks.PHARMACIST : looks[role.id as Role]
  if (!look) return undefined
  const { picture, ...card } = look
  return { ...role, ...card, orgId: isPharmacist ? 'PHARMACIST' : role.orgId, roleImg: `/static/imgs/role/${picture}.png` }
}

/** The roles to choose from: one card for each kind that the app knows, and none for whoever has a single role. */
export function roleCards(roles: ServerRole[] = []) {
  if (roles.length < 2) return []
  const first = roles.filter((role, index) => roles.findIndex(({ id }) => id === role.id) === index)
  return first.map(cardOf).filter(card => !!card)
}
