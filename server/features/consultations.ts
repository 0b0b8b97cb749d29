import { getOrderInfo } from '@/features/consultations/api'
import { answer } from '../answer'
import { orderFor } from '../consultOrders'

answer(getOrderInfo, ({ id }, caller) => orderFor(caller, id))
