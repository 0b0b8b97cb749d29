/*
 * Supplies the pictures to share and the frequent questions with their answers, both built once at
 * load from short lists.
 */
import type { AppBanner } from '@/features/doctors/records'
import type { HotQuestion } from '@/features/finder/records'

// What the drug finder tells its users.

export const sharePictures: AppBanner[] = ['poster-01', 'poster-02'].map(name => ({ bannerImgUrl: `/static/seed/${name}.png` }))

/**
 * The questions are shown in the order written here. The paragraphs go into HTML unescaped, so a
 * literal < or & has to be written as an entity.
 */
const answers = {
  '愿望清单是什么？': ['找不到或暂时缺货的药品，可以加入愿望清单。', '提交后，药房会尽快为您寻找货源，并致电您填写的联系人。'],
  '提交愿望后多久能收到答复？': ['药房通常在一个工作日内致电您填写的联系人。', '药房是否已响应，可在“愿望清单—已提交”中查看。'],
  '可以选择哪些取药方式？': ['您可以到附近的门店自提，也可以选择送货邮寄。', '选择自提时请带好联系人手机，方便药师核对。'],
  '处方药怎么购买？': ['处方药须凭医生处方购买。请携带处方到店，或先在线问诊，由医生为您开具处方。'],
  '参考价格和门店价格不一样？': ['页面上的价格仅供参考，实际价格以门店当日售价为准。'],
  '为什么搜不到我要的药品？': ['请试试药品的通用名，或名称的拼音首字母，例如“eqj”。', '仍然找不到时，可以拍照提交愿望，或拨打药事热线。'],
  '怎样查看附近有哪些药房？': ['在“附近门店”中可以按距离筛选药房，查看营业时间、地址和路线。'],
  '医保可以在哪些门店使用？': ['标有“医保定点药房”的门店均可使用医保，具体报销范围请咨询当地医保部门。'],
  '药品可以退换吗？': ['药品售出后，除质量问题外不予退换。如有质量问题，请保留包装并联系购药门店。'],
  '怎样修改收货地址？': ['在提交愿望时点击收货地址，即可新增、编辑或删除地址。'],
  '发票怎么开具？': ['到店购药可在收银台索取发票；邮寄订单请联系药事热线补开。'],
}
/**
 * Ids count from 1 in written order, q1 to q11, so a question added anywhere but at the end
 * renumbers those after it.
 */
export const hotQuestions = Object.entries(answers).map(([questionTitle, paragraphs], place): HotQuestion => ({
  id: `q${place + 1}`,
  questionTitle,
  content: paragraphs.map(text => `<p>${text}</p>`).join(''),
}))
