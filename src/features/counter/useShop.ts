import { ref } from 'vue'
import { messageOf } from '@/common/request'
import { useLoad } from '@/components/useLoad'
import { useQuestions } from '@/platform/ownQuestions'
import { usePage } from '@/platform/page'
import { scanCode } from '@/platform/scanner'
import { useRemotePresc } from '@/store/remotePresc'
import { readWho } from '@/store/session'
import { useUser } from '@/store/user'
import { readShopCode } from './shopCode'

/** The shop for which a page works: the one it was opened for, that of the user, or the one whose code is scanned. */
export function useShop({ shopId: givenShop, qrcode }: { shopId?: string; qrcode?: string }) {
  const { alert } = useQuestions()
  const page = usePage()
  const user = useUser()
  const remotePresc = useRemotePresc()
  const shopId = ref('')
  /** This user belongs to no shop, and scans the code of the one where they stand. */
  const withoutShop = ref(false)

  async function workForScanned(text: string) {
    try {
      shopId.value = readShopCode(text)
    } catch (error) {
      await alert(messageOf(error), { title: '错误' })
      await page.close()
    }
  }

  async function scan() {
    const scanned = await scanCode({ album: false })
    if (scanned) await workForScanned(scanned.text)
  }

  async function choose() {
    if (givenShop) return void (shopId.value = givenShop)
    // Nobody who belongs to a shop is sent to scan its code, only because an answer was lost.
    if (user.userId && !user.isKnown) await readWho()
    const ownShop = user.role === 'SENDER' && user.userInfo.shopId
    if (!qrcode && ownShop) {
      // For whom the staff may ask rests on it.
      await remotePresc.learnLeader()
      return void (shopId.value = ownShop)
    }
    remotePresc.leaderDefaultShop = ''
    if (qrcode) return workForScanned(qrcode)
    const leaderShop = await remotePresc.learnLeader()
    if (leaderShop) return void (shopId.value = leaderShop)
    withoutShop.value = true
    if (page.visible) await scan()
  }
  const search = useLoad(async () => void (await choose()))
  // The page's setup comes first: it may need all of this.
  void Promise.resolve().then(search.reload)

  return { shopId, withoutShop, search, scan }
}
