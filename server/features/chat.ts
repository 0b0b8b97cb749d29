import * as api from '@/store/txIm'
import { answer } from '../answer'
import { publicRecord } from '../people'
import '../push'

answer(api.getTencentImSig, (_, { id }) => ({ sdkappid: 1, userId: id, sig: `sig-${id}` }))
answer(api.getDoctorInfo, (_, caller) => publicRecord(caller))
answer(api.getDoctorAssistantByUserId, (_, { assistantOf }) => ({ assistantRoleFlag: assistantOf ? '1' : '0' }))
answer(api.getIhospAssistantByUserId, (_, { id, userName }) => ({ id: `a${id}`, userId: id, userName }))
