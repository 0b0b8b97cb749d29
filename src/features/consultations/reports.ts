import type { UploadedFile } from '@/common/records'
import type { HealthRecord, ReportType, SentReports } from './records'

/** The kinds of pictures that patients hand to doctors, in their order. */
export const reportKinds: { type: ReportType; title: string; subtitle?: string }[] = [
  { type: 'EXAM', title: '检验类报告', subtitle: '血液报告、尿液检验报告等' },
  { type: 'MRI', title: '影像学报告', subtitle: 'CT报告、加强CT报告、X光片报告、B超报告等' },
  { type: 'OUT_HOSPITAL', title: '出院小结' },
  { type: 'OTHER', title: '其他', subtitle: '其他报告图片' },
]

/** `full` is the whole picture, where the address is that of a smaller one. */
export type ReportGroups = Record<ReportType, (UploadedFile & { full?: string })[]>

/** The pictures of a record by kind, to look at or to change. */
export function reportGroups(recordList: HealthRecord['recordList'] = []): ReportGroups {
  const groups: ReportGroups = { EXAM: [], MRI: [], OUT_HOSPITAL: [], OTHER: [] }
  for (const { recordType, fileList } of recordList ?? []) {
    const pictures = (fileList ?? []).map(({ id, originFileUrl, thumbnailUrl }) => ({ attachId: id, realAccessUrl: thumbnailUrl || originFileUrl, full: originFileUrl }))
    ;(groups[recordType] ?? groups.OTHER).push(...pictures)
  }
  return groups
}

const countText = (pictures: unknown[]) => `${pictures.length}张`
/** How forms tell what others have added or taken away. */
export const reportLabels = Object.fromEntries(reportKinds.map(({ type, title }) => [type, [title, countText]])) as Record<ReportType, [string, typeof countText]>

/** The pictures as they are sent; kinds without any are left out. */
export const sentReports = (groups: ReportGroups): SentReports[] =>
  reportKinds.filter(({ type }) => groups[type].length).map(({ type }) => ({ recordType: type, fileIdList: groups[type].map(({ attachId }) => attachId) }))
