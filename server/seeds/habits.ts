import { remember } from '../engines/catalogue'
import { bindDoctor, follow } from '../engines/doctors'
import { favourites } from '../engines/marks'
import './doctors'

// What the first visitor keeps, whom she follows, and what she has looked for, the last first.

const userId = '1001'

for (const doctorId of ['2006', '2001']) bindDoctor(userId, doctorId)
for (const doctorId of ['2001', '2002', '2006']) follow({ id: userId }, doctorId, true)

const kept = [
  ['SHOP', 's1'],
  ['DRUG', 'g10'],
  ['ARTICLE', 'art3'],
  ['DOCTOR_DYNAMIC', 'dy7'],
  ['DRUG', 'g01'],
] as const
for (const [favoriteType, favObjectId] of kept) favourites.set(userId, { favoriteType, favObjectId }, true)

for (const keyword of ['退热贴', '降压药', '维生素D滴剂', '感冒灵颗粒', '二甲双胍', '血糖仪']) remember(userId, keyword)
