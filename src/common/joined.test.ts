import { expect, test } from 'vitest'
import { joined } from './joined'

const drug = (drugId: string, drugNum: number, dosage = '1') => ({ drugId, drugNum, dosage })
const picture = (name: string) => ({ attachId: name, realAccessUrl: `/${name}` })

test.each<[what: string, own: unknown, now: unknown, before: unknown, expected: unknown]>([
  ['what nobody touched follows the record', 'a', 'b', 'a', 'b'],
  ['what the user wrote stands', 'own', 'b', 'a', 'own'],
  ['each field by itself', { name: 'own', phone: '1' }, { name: 'a', phone: '2' }, { name: 'a', phone: '1' }, { name: 'own', phone: '2' }],
  ['a field that only others filled', { name: 'own' }, { name: 'a', period: '7' }, { name: 'a' }, { name: 'own', period: '7' }],
  [
    'a count that a colleague corrected beside the dose that the user wrote',
    [drug('A', 2, '3'), drug('B', 1)],
    [drug('A', 2), drug('B', 5)],
    [drug('A', 2), drug('B', 1)],
    [drug('A', 2, '3'), drug('B', 5)],
  ],
  ['both of one drug', [drug('A', 2, '3')], [drug('A', 9)], [drug('A', 2)], [drug('A', 9, '3')]],
  ['drugs that came and went on both sides', [drug('A', 1), drug('C', 1)], [drug('B', 1), drug('D', 1)], [drug('A', 1), drug('B', 1)], [drug('C', 1), drug('D', 1)]],
  ['a drug that the user changed while a colleague took it out', [drug('A', 2)], [], [drug('A', 1)], [drug('A', 2)]],
  ['days of the week', ['1', '3'], ['1', '2', '5'], ['1', '2'], ['1', '3', '5']],
  ['doses, which are known by nothing but themselves', [{ dosage: '2' }], [{ dosage: '3' }], [{ dosage: '1' }], [{ dosage: '2' }]],
  ['pictures of both', [picture('own')], [picture('a'), picture('b')], [picture('a')], [picture('own'), picture('b')]],
])('%s', (_, own, now, before, expected) => {
  expect(joined(own, now, before)).toEqual(expected)
})
