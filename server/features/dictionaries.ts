import { flagOf } from '@/common/records'
import { finds } from '@/common/search'
import { getArgConfig, getByKey, queryDictList } from '@/store/api'
import { certificatePinFor } from '../engines/certificates'
import { hospitalPrescribes } from '../engines/shopOrders'
import { dictionaries } from '../tables/dictionaries'
import { answerAnyone } from '../wiring/answer'
import { oneOf, text } from '../wiring/fields'

/** Settings of the remote consultation: MEETING holds its calls as web conferences, anything else in video rooms. */
const terminalArgs = { VIDEOTYPE: 'ROOM' }

for (const endpoint of Object.values(queryDictList)) {
  answerAnyone(endpoint, { type: text, keyword: text }, ({ type, keyword }) => (dictionaries.get(type) ?? []).filter(({ label }) => finds(keyword, label)))
}
/** A setting of the online shop: whether its prescription drugs go through the partner hospital's inquiry. */
answerAnyone(getByKey, { key: text }, ({ key }) => ({ argVal: key === 'ONLINEDRUG_HOSPITAL_INQUIY_LIMIT' ? flagOf(hospitalPrescribes.on) : undefined }))
answerAnyone(getArgConfig, { id: oneOf('CERTIFICATE_PIN', 'VIDEOTYPE') }, ({ id }, caller) => (id === 'CERTIFICATE_PIN' ? certificatePinFor(caller) : terminalArgs[id]))
