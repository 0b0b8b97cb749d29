import { pages } from '@/platform/pages'

const choice = () => import('./CheckChoice.vue')
const sheet = () => import('./CheckAdvice.vue')

export default pages({
  'pages/doctorIM/drugRedmind/index': { title: '用药建议', buttons: [{ text: '历史' }], signIn: true, screen: () => import('./AdviceStart.vue') },
  'pages/doctorIM/drugRedmind/selectPatient': { title: '选择就诊人', signIn: true, screen: () => import('./AdvicePatient.vue') },
  'pages/doctorIM/drugRedmind/prescribeDrugs': { title: '开药', signIn: true, screen: () => import('./Prescribe.vue') },
  'pages/doctorIM/drugRedmind/list': { title: '用药建议单', signIn: true, screen: () => import('./IssuedOrders.vue') },
  'pages/doctorIM/jiezhen/writingRecords': { ownHeader: true, returns: { to: 'chat', always: true }, signIn: true, screen: () => import('./CaseRecord.vue') },
  'pages/doctorIM/jiezhen/check': { title: '开检查', buttons: [{ text: '订单详情' }], returns: { to: 'chat', always: true }, signIn: true, screen: () => import('./CheckOrder.vue') },
  'pages/doctorIM/jiezhen/selectObject': { title: '选择项目', buttons: [{ text: '完成' }], signIn: true, screen: choice, needs: ['type'] },
  'pages/doctorIM/jiezhen/selectPart': { title: '选择部位', buttons: [{ text: '完成' }], signIn: true, screen: choice, props: { type: 'part' } },
  'pages/doctorIM/jiezhen/selectFun': { title: '选择方法', buttons: [{ text: '完成' }], signIn: true, screen: choice, props: { type: 'method' } },
  'pages/doctorIM/jiezhen/test': { title: '开检验', buttons: [{ text: '订单详情' }], returns: { to: 'chat', always: true }, signIn: true, screen: () => import('./TestOrder.vue') },
  'pages/doctorIM/jiezhen/drugRedmind': { title: '用药建议', returns: { to: 'chat', always: true }, signIn: true, screen: () => import('./ConsultationAdvice.vue') },
  'pages/doctorIM/jiezhen/drug/pick': { title: '添加方案', signIn: true, screen: () => import('./DrugPick.vue') },
  'pages/doctorIM/jiezhen/drug/use': { title: '用法用量', signIn: true, needs: ['drug'], screen: () => import('./DrugUse.vue') },
  'pages/doctorIM/me/drugRemind': { title: '用药建议', signIn: true, screen: () => import('./IssuedAdvice.vue') },
  'pages/doctorIM/me/remindDetail': { title: '用药建议详情', signIn: true, screen: () => import('./DrugAdvice.vue'), props: { issued: true } },
  'pages/doctorIM/me/drugRemind_often/list': { title: '常用建议', buttons: [{ text: '添加', color: 'var(--main)' }], signIn: true, screen: () => import('./PlanNames.vue') },
  'pages/doctorIM/me/drugRemind_often/remindlist': { title: '用药建议', buttons: [{ text: '添加', color: 'var(--main)' }], signIn: true, needs: ['id'], screen: () => import('./PlansOfName.vue') },
  'pages/doctorIM/me/drugRemind_often/detail': { title: '常用建议', signIn: true, screen: () => import('./PlanEditor.vue') },
  'pages/doctorImPublic/jiezhen/writingRecords': { title: '病例详情', returns: { to: 'chat', always: true }, signIn: true, screen: () => import('./CaseRecord.vue'), props: { plain: true } },
  'pages/doctorImPublic/jiezhen/check': { title: '检查详情', returns: { to: 'chat', always: true }, signIn: true, screen: sheet, props: { kind: '检查' } },
  'pages/doctorImPublic/jiezhen/test': { title: '检验详情', returns: { to: 'chat', always: true }, signIn: true, screen: sheet, props: { kind: '检验' } },
  'pages/doctorImPublic/jiezhen/drugRedmind': { title: '用药建议详情', returns: { to: 'chat', always: true }, signIn: true, screen: () => import('./DrugAdvice.vue') },
})
