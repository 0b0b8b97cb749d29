import * as api from '@/features/persons/api'
import { answer } from '../answer'
import { userPatients } from '../seeds/patients'

answer(api.queryUserPatientInfoCount, (_, { id }) => userPatients.filter(({ cloudUserId }) => cloudUserId === id).length)
