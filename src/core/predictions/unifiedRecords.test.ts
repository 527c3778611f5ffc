/*
 * Parses one event of three markets through `UnifiedEventRecord` and checks the labels that its
 * transform fills in.
 */
import * as v from 'valibot';
import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { UnifiedEventRecord } from './unifiedRecords';

test('an answer without a short name has what stands in its question where the others’ names stand', () => {
  // The first pair leaves "Will " and " be the next mayor?" around its name. The second question
  // fits both; the third lacks that ending.
  const questions = {
    'Will Maren Oduya be the next mayor?': 'Maren Oduya',
    'Will Tobias Lindqvist be the next mayor?': undefined,
    'Will the vote be held again?': undefined,
  };
  const markets = Object.entries(questions).map(([question, groupItemTitle]) =>
    aMarket({ question, groupItemTitle }),
  );
  const event = v.parse(UnifiedEventRecord, anEvent({ markets }));
  expect(event.markets.map(({ groupItemTitle }) => groupItemTitle)).toEqual([
    'Maren Oduya',
    'Tobias Lindqvist',
    undefined,
  ]);
});
