import { expect, test } from 'vitest'
import { parseMatchReply, readSureReply } from './replies.ts'

const OPTIONS = 3

test.each([
  ['2,0.95', 2, 0.95],
  [' 1,1\n', 1, 1],
  ['02,1', 2, 1],
  ['2,0.8', 2, 0.8],
  ['2,0.79', -1, 0],
  ['-1,0', -1, 0],
  ['-1,0.9', -1, 0.9],
  ['3,0.9', -1, 0],
  ['-2,0.9', -1, 0],
  ['2,1.5', -1, 0],
  ['2, 0.9', -1, 0],
  ['2,0.9.', -1, 0],
  ['2,0,9', -1, 0],
  ['2,.9', -1, 0],
  ['2,2', -1, 0],
])('a sure reply "%s" names option %d with %d', (reply, semanticallyMatchedIndex, confidenceScore) => {
  expect(readSureReply(reply, OPTIONS)).toEqual({ semanticallyMatchedIndex, confidenceScore })
})

test.each([
  ['1,95', 1, 0.95],
  ['0.8', 0, 0.8],
  ['2 7', 2, 0.7],
  ['1,1', 1, 1],
  ['1,10', 1, 0.1],
  ['1,100', 1, 0.1],
  ['1,05', 1, 0.05],
  ['0,125', 0, 0.13],
  ['0,015', 0, 0.01],
  ['0,999', 0, 1],
  ['-0,9', 0, 0.9],
  ['-1,0', -1, 0],
  ['-1,9', -1, 0.9],
  ['3,9', -1, 0],
  ['-2,9', -1, 0],
  ['\u00a0 Â1,9Ã\n', 1, 0.9],
  ['1,0.95', -1, 0],
  ['1, 95', -1, 0],
  ['1;95', -1, 0],
  ['1\t95', -1, 0],
  ['+1,95', -1, 0],
  ['Opção 1,95', -1, 0],
])('a reply "%s" names option %d with %d', (reply, semanticallyMatchedIndex, confidenceScore) => {
  expect(parseMatchReply(reply, OPTIONS)).toEqual({ semanticallyMatchedIndex, confidenceScore })
})
