import { getOrderInfo } from '@/features/consultations/api'
import { orderFor } from '../engines/consultOrders'
import { answer } from '../wiring/answer'

answer(getOrderInfo, ({ id }, caller) => orderFor(caller, id))
