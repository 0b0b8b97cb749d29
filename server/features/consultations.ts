import { getOrderInfo } from '@/features/consultations/api'
import { orderFor } from '../engines/consultOrders'
import { answer } from '../wiring/answer'
import { text } from '../wiring/fields'

answer(getOrderInfo, { id: text }, ({ id }, caller) => orderFor(caller, id))
