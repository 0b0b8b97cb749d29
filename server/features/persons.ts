import * as api from '@/features/persons/api'
import { userPatients } from '../seeds/patients'
import { answer } from '../wiring/answer'

answer(api.queryUserPatientInfoCount, (_, { id }) => userPatients.filter(({ cloudUserId }) => cloudUserId === id).length)
