/*
 * Merges the page tables of the platform's screens and of the features into one object keyed by
 * path. The same object serves twice: its inferred type feeds the `Uses` interface of
 * '@/platform/pages', and its value is exported under the general type `PageTable`. A later spread
 * replaces an earlier entry with the same path, so paths have to be unique across features.
 */
import type { PageTable, UsesOf } from '@/platform/pages'
import phone from '@/platform/screens'
import account from './account/pages'
import addresses from './addresses/pages'
import advice from './advice/pages'
import advisedDrugs from './advisedDrugs/pages'
import articles from './articles/pages'
import chat from './chat/pages'
import consultations from './consultations/pages'
import contacts from './contacts/pages'
import counter from './counter/pages'
import delivery from './delivery/pages'
import desk from './desk/pages'
import doctors from './doctors/pages'
import finder from './finder/pages'
import home from './home/pages'
import links from './links/pages'
import messages from './messages/pages'
import outreach from './outreach/pages'
import persons from './persons/pages'
import plans from './plans/pages'
import prescRecords from './prescRecords/pages'
import prescription from './prescription/pages'
import sales from './sales/pages'
import shop from './shop/pages'
import shopOrders from './shopOrders/pages'
import signin from './signin/pages'
import stocking from './stocking/pages'
import wishes from './wishes/pages'

/** All pages of the app, by path. A page's entry stands in the table of the feature that holds it. */
const table = {
  ...phone,
  ...account,
  ...addresses,
  ...advice,
  ...advisedDrugs,
  ...articles,
  ...chat,
  ...consultations,
  ...contacts,
  ...counter,
  ...delivery,
  ...desk,
  ...doctors,
  ...finder,
  ...home,
  ...links,
  ...messages,
  ...outreach,
  ...persons,
  ...plans,
  ...prescRecords,
  ...prescription,
  ...sales,
  ...shop,
  ...shopOrders,
  ...signin,
  ...stocking,
  ...wishes,
}

/**
 * Declaration merging works on types alone and adds nothing at run time. It reads the inferred
 * type of `table`, which is why the constant has no annotation: `PageTable` there would hide the
 * single entries from `UsesOf`.
 */
declare module '@/platform/pages' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- a mapped type becomes an interface this way
  interface Uses extends UsesOf<typeof table> {}
}

export default table as PageTable
