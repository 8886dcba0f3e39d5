import { expect, test } from 'vitest'
import { parseMatchReply, readSureReply } from './replies.ts'

test.each([
  ['2,0.95', 2],
  [' 1,1\n', 1],
  ['02,1', 2],
  ['2,0.8', 2],
  ['2,0.79', undefined],
  ['-1,0', undefined],
  ['-1,0.9', undefined],
  ['2,1.5', undefined],
  ['2, 0.9', undefined],
  ['2,0.9.', undefined],
  ['2,0,9', undefined],
  ['2,.9', undefined],
  ['2,2', undefined],
])('the reply "%s" names option %s', (reply, option) => {
  expect(readSureReply(reply)).toBe(option)
})

test.each([
  ['1,95', 1],
  ['0.8', 0],
  ['0,100', 0],
  ['1,1', 1],
  ['2 7', undefined],
  ['1,10', undefined],
  ['1,05', undefined],
  ['0,999', 0],
  ['-1,0', undefined],
  ['-1,9', undefined],
  ['\u00a0 Â1,9Ã\n', 1],
  ['1,0.95', undefined],
  ['1, 95', undefined],
  ['1;95', undefined],
  ['1\t95', undefined],
  ['+1,95', undefined],
  ['Opção 1,95', undefined],
])('the reply "%s", with decimals, names option %s', (reply, option) => {
  expect(parseMatchReply(reply)).toBe(option)
})
