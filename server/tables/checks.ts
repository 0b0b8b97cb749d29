/*
 * Lists the tests, body parts and methods to choose from. Their ids are a prefix and a position,
 * and the parts of a test add their own: t1 has t1-1 to t1-4.
 */
import type { CheckItem, CheckType } from '@/features/consultations/records'

// What the doctors of the internet hospital can order.

const item = (id: string, checkName: string, ...parts: string[]): CheckItem => ({
  id,
  checkName,
  children: parts.map((part, index) => ({ id: `${id}-${index + 1}`, checkName: part })),
})

/**
 * The entries of '2' are names alone, so item gives them an empty children array, as it does for
 * t2 and t9.
 */
export const checkItems: Record<CheckType, CheckItem[]> = {
  '1': [
    item('t1', '血常规', '白细胞计数', '红细胞计数', '血红蛋白', '血小板计数'),
    item('t2', '糖化血红蛋白'),
    item('t3', '血糖', '空腹血糖', '餐后2小时血糖'),
    item('t4', '血脂', '总胆固醇', '甘油三酯', '高密度脂蛋白', '低密度脂蛋白'),
    item('t5', '肝功能', '谷丙转氨酶', '谷草转氨酶', '总胆红素', '白蛋白'),
    item('t6', '肾功能', '肌酐', '尿素氮', '尿酸'),
    item('t7', '甲状腺功能', 'TSH', 'FT3', 'FT4'),
    item('t8', '幽门螺杆菌检测', '碳13呼气试验'),
    item('t9', '尿常规'),
  ],
  '2': ['彩色多普勒超声', 'X线摄影', 'CT', '磁共振成像', '心电图', '眼底照相', '胃镜', '骨密度测定'].map((name, index) => item(`c${index + 1}`, name)),
}

/**
 * A name put in the middle would shift the ids of those after it.
 */
export const bodyParts = ['头部', '眼部', '颈部', '甲状腺', '胸部', '心脏', '腹部', '盆腔', '脊柱', '上肢', '下肢'].map((partName, index) => ({ id: `bp${index + 1}`, partName }))
export const checkMethods = ['常规', '平扫', '增强', '平扫加增强', '三维重建', '动态'].map((methodName, index) => ({ id: `cm${index + 1}`, methodName }))
