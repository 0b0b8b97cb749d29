/*
 * Adds bulk data: 800 patients with a short consultation each for one doctor, one chat of 3000
 * lines, and an order a day for 300 days. consult makes a finished consultation together with its
 * messages. All times count back from the moment of loading, and main loads this only if BUSY_YEAR
 * is set.
 */
import { addMessage, chatOf } from '../engines/chats'
import { addConsultOrder } from '../engines/consultations/orders'
import { addPerson, hashPassword } from '../tables/people'
import { SEED_PASSWORD } from './people'
import { ordered, paid } from './shopOrders'

// What gathers within a busy year, for the measurements alone: a doctor's many patients, a long chat, a customer's many orders.

const [PATIENT, DOCTOR, OTHER_DOCTOR] = ['1001', '2001', '2002']
const HOUR = 3_600_000
const ago = (hours: number) => Date.now() - hours * HOUR
const words = ['血压这几天平稳了，早上125/80。', '药还剩三天的量，需要提前来开吗？', '好的，谢谢医生，我再观察一周。', '昨晚有点头晕，今天好多了。']

function consult(buyerUserId: string, doctorId: string, hours: number, lines: number) {
  const { id: orderId } = addConsultOrder({ buyerUserId, serviceId: `svc-${doctorId}-1`, patientSaid: '复诊', orderStatus: 'ORDER_FINISH', created: new Date(ago(hours)) })
  const chat = chatOf(buyerUserId, doctorId)
  for (let line = 0; line < lines; line++) {
    addMessage(chat, line % 3 ? buyerUserId : doctorId, { type: 'TEXT', content: words[line % words.length] }, { orderId, time: ago(hours) + line * 60_000 })
  }
}

const surnames = '赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦尤许'
/**
 * Hashed once and shared by all 800 instead of repeating the work for each.
 */
const passwordHash = hashPassword(SEED_PASSWORD)
const givenNames = ['丽华', '建军', '桂英', '志强', '秀珍', '海燕', '国庆', '玉兰']
for (let place = 0; place < 800; place++) {
  // 20 surnames and 8 given names walked in step give 40 different names, each used 20 times; ids
  // and phone numbers stay unique.
  const name = surnames[place % surnames.length] + givenNames[place % givenNames.length]
  const { id } = addPerson({ id: String(90_000 + place), userName: name, mobilePhone: String(13_900_000_000 + place), as: ['NORMAL'], passwordHash })
  // The last patient's consultation began 20 + 7990 = 8010 hours ago, about 334 days.
  consult(id, DOCTOR, 20 + place * 10, 4)
}

consult(PATIENT, OTHER_DOCTOR, 100, 3000)

// Counts down, so the oldest order is made first. Day 300 gives the pairs [21, 1] and [7, 2].
for (let days = 300; days > 0; days--) {
  const hours = days * 24
  ordered(
    hours,
    [
      [1 + (days % 40), 1],
      [1 + (days % 7), 2],
    ],
    { ...paid(hours), dealState: 'FINISH' },
  )
}
