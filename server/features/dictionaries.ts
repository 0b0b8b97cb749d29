import type { DictItem } from '@/common/records'
import { getByKey, queryDictList } from '@/store/api'
import { answerAnyone } from '../answer'

const items = (entries: Record<string, string>): DictItem[] => Object.entries(entries).map(([value, label]) => ({ value, label }))

const dictionaries: Record<string, DictItem[]> = {
  sex: items({ 1: '男', 2: '女' }),
}

const args: Record<string, string> = { ONLINEDRUG_HOSPITAL_INQUIY_LIMIT: '0' }

for (const endpoint of Object.values(queryDictList)) answerAnyone(endpoint, ({ type }) => dictionaries[type] ?? [])
answerAnyone(getByKey, ({ key }) => ({ argVal: args[key] }))
