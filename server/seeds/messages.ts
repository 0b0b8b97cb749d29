/*
 * Fills the message centres: reports, reminders and doctors' news for account 1001, a welcome for
 * everybody, and a stocking notice for those with a shop. The import of './outreach' must run
 * first, as its posts and sends are turned into messages here.
 */
import { timeStamp } from '@/common/dates'
import { notify } from '../engines/notify'
import { newsOfPost, newsOfSend } from '../engines/outreach'
import { doctorSends, dynamics } from '../tables/outreach'
import { everybody } from '../tables/people'
import './outreach'

// What waits in the message centres when the server starts.

const daysAgo = (days: number) => timeStamp(Date.now() - days * 86_400_000)

const PATIENT = '1001'

for (const days of [28, 21, 14, 7]) {
  notify(PATIENT, { msgType: '1', msgTitle: '健康周报', msgContent: '您本周的用药记录已整理好，坚持按时服药，离健康更近一步。', sendDate: daysAgo(days), readFlag: '1' })
}
for (const { id } of everybody()) {
  notify(id, { msgType: '1', msgTitle: '欢迎使用澄禾健康', msgContent: '问诊、购药、用药提醒都在这里。如需帮助，可在“我的”中联系客服。', sendDate: daysAgo(6) })
}

// Older reminders go in first; those of 5, 4 and 3 days ago are read, the last two unread.
for (const days of [5, 4, 3, 2, 1]) {
  notify(PATIENT, {
    msgType: '41',
    msgTitle: '用药提醒',
    msgContent: '该服用二甲双胍片了：随餐服用，一次1片。',
    msgUrl: '/pages/drug-remind/index',
    sendDate: daysAgo(days),
    readFlag: days > 2 ? '1' : '0',
  })
}
// Index 0 is falsy, so the first non-public post becomes DOCTOR_DYNAMIC and the later ones
// DOCTOR_REMIND.
for (const [index, post] of dynamics.filter(({ scopeType }) => scopeType !== 'PUBLIC').entries())
  notify(PATIENT, { ...newsOfPost(post), msgType: index ? 'DOCTOR_REMIND' : 'DOCTOR_DYNAMIC' })
for (const send of doctorSends) notify(PATIENT, newsOfSend(send))

for (const { id } of everybody().filter(({ shopId }) => shopId)) {
  notify(id, { msgType: '101', msgTitle: '备货提醒', msgContent: '有新的备货单等待门店确认，请及时处理。', msgUrl: '/pages/stocking/index', sendDate: daysAgo(1) })
}
