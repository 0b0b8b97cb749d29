/*
 * Maps each page path of the counter to its title, its entry conditions and the screen it shows.
 * Screens are given as functions around `import()`, so a screen's code is loaded when its page is
 * first wanted, not with this table. Several call paths share one screen and differ in title and
 * `kind`.
 */
import { pages } from '@/platform/pages'

/**
 * `kind` takes its names from `kinds` in callKinds.ts; the doctor's call paths pass none. Paths
 * are matched as text elsewhere: awaited.ts recognises a call by a folder under pages/remotePresc
 * that ends in "video", in either case, as newVideo, txVideo and video do. A call page moved out
 * of such a folder would no longer count as showing its task while it lies below another page.
 * Pages that name `patient` in `needs` don't set `signIn` themselves.
 */
export default pages({
  'pages/remotePresc/doctor': { title: '远程问诊中心', signIn: true, buttons: [{ text: '更多' }], screen: () => import('./Centre.vue') },
  'pages/remotePresc/patient': { title: '远程问诊-选择问诊人', signIn: true, buttons: [{ text: '添加' }], screen: () => import('./PatientChoice.vue') },
  'pages/remotePresc/diagnose': { title: '远程问诊-病情描述', needs: ['patient'], screen: () => import('./Description.vue') },
  'pages/remotePresc/richtextSelectDrug': { title: '远程问诊-选择药品', needs: ['patient'], screen: () => import('./WantedDrugs.vue') },
  'pages/remotePresc/addPatient': { title: '远程问诊-添加就诊人', signIn: true, screen: () => import('./NewPatient.vue') },
  'pages/remotePresc/doctorDetail': { title: '远程问诊-医生详情', screen: () => import('./DoctorDetail.vue') },
  'pages/remotePresc/ph': { title: '远程审方-药师选择', signIn: true, screen: () => import('./PharmacistChoice.vue') },
  'pages/remotePresc/photo': { title: '远程审方-拍处方', needs: ['patient'], screen: () => import('./PrescPhoto.vue') },
  'pages/remotePresc/eva': { title: '评价', ownHeader: true, signIn: true, screen: () => import('./Evaluation.vue') },
  'pages/remotePresc/doctorList': { title: '视频问诊-医生列表', screen: () => import('./AdviserList.vue') },
  'pages/remotePresc/newVideo/index': { title: '远程问诊', signIn: true, screen: () => import('./TaskCall.vue') },
  'pages/remotePresc/newVideo/ph': { title: '远程审方', signIn: true, screen: () => import('./TaskCall.vue'), props: { kind: 'ph' } },
  'pages/remotePresc/remoteInquiry/registration': { title: '远程门诊-挂号', signIn: true, screen: () => import('./Registration.vue') },
  'pages/remotePresc/remoteInquiry/diagnose': { title: '远程门诊-病情描述', needs: ['patient'], screen: () => import('./OutpatientForm.vue') },
  'pages/remotePresc/txVideo/doctor': { title: '远程问诊', signIn: true, screen: () => import('./TaskCall.vue') },
  'pages/remotePresc/txVideo/regDoctor': { title: '远程门诊', signIn: true, screen: () => import('./TaskCall.vue'), props: { kind: 'regDoctor' } },
  'pages/remotePresc/txVideo/ph': { title: '远程审方', signIn: true, screen: () => import('./TaskCall.vue'), props: { kind: 'ph' } },
  'pages/remotePresc/txVideo/third': { title: '远程审方', signIn: true, screen: () => import('./TaskCall.vue'), props: { kind: 'third' } },
  'pages/remotePresc/video/doctor': { title: '远程问诊', signIn: true, screen: () => import('./TaskCall.vue') },
  'pages/remotePresc/video/ph': { title: '远程审方', signIn: true, screen: () => import('./TaskCall.vue'), props: { kind: 'ph' } },
})
