import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { ChatRecordRow } from './records'

const { postOnce } = actsOn('chat')

/** Confirms that a patient may buy the drugs of an advice again. */
export const confirmBuyDrugService = postOnce<{ id: string }, null>(base.confirmBuyDrugService, 'fullUrlRequest')
/** "new" when the newer page shows the advice. */
export const judgeImDiagDrugDtlPage = post<{ id: string }, string>(base.judgeImDiagDrugDtlPage, 'fullUrlRequest')
/** Asks the patient of an order for a health record. */
export const remindHealthRecordUpload = postOnce<{ id: string }, null>(base.remindHealthRecordUpload, 'fullUrlRequest', 'userId')

/** The stored chat of an order, the newest message first. */
export const queryImMsgByOrderIdPageList = post<PageQuery & { id: string }, PageResult<ChatRecordRow>>(base.queryImMsgByOrderIdPageList)
