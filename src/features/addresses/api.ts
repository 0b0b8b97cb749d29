import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { Rewriting } from '@/common/agreed'
import type { MailAddress } from './records'

const { postRecord, postRemoval } = actsOn('addresses')

/** A user's addresses, the default one first. */
export const queryMailAddressList = post<PageQuery & { cloudUserId: string }, PageResult<MailAddress>>(base.queryMailAddressList)
export const getMailAddress = post<{ id: string }, MailAddress>(base.getMailAddress, 'userId')
/** Saves an address, and answers its id; one without an id is new. */
export const editMailAddress = postRecord<Omit<MailAddress, 'id' | 'version'> & { id?: string } & Rewriting, string | null>(base.editMailAddress)
export const deleteMailAddress = postRemoval<{ id: string }>(base.deleteMailAddress, 'userId')

/** What it costs to send a parcel to an address, in yuan. */
export const getExpressAmount = post<{ id: string }, number>(base.getExpressAmount)
