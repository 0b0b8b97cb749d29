/*
 * Makes two drug requests for account 1001 and fills her wish cart; './addresses' is imported
 * first because her first address goes into both requests.
 */
import { addressesOf } from '../engines/addresses'
import { requireDrugs, requirements, wish } from '../engines/requirements'
import { personOf } from '../tables/people'
import './addresses'

// What the first visitor collects in her wish cart, and what she has asked the pharmacies for.

const customer = personOf('1001')!
const [home] = addressesOf(customer)

requireDrugs(customer, { ...home, deliveryType: 'DELIVERY_MAIL', reqDesc: '家里老人长期服用，希望是同一厂家', wanted: [{ drugId: 'g42', drugNum: 2 }], fileList: [], shopId: '' })
// Runs between the two requests, so that index 0 is read before the second is made.
requirements.take('answer', requirements.all[0])
requireDrugs(customer, {
  ...home,
  deliveryType: 'SELF_RAISE',
  reqDesc: '需要两盒，周末来取',
  wanted: [{ drugId: 'g43', drugNum: 1 }],
  fileList: [{ id: 'photo', originFileUrl: '/static/seed/drug-43.png' }],
  shopId: 's1',
})

const wanted = [43, 45, 42, 46, 41, 30, 31, 24, 20, 17, 16, 15]
// Quantities cycle through 1, 2 and 3.
for (const [place, number] of wanted.entries()) wish(customer, `g${number}`, (place % 3) + 1)
