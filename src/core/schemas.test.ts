import * as v from 'valibot';
import { AffiliatePayouts, AffiliateSummary } from '@/features/rewards/referrals/affiliate/affiliateRecords';
import { normalizeSeasonXpCampaigns } from '@/features/rewards/season/campaigns';
import { OfficialLeaderboard } from '@/features/traders/insights/traderRecords';
import { FilledText, IdText, knownItems, listAnswer } from './schemas';
import { SocialFeedAnswer } from './social/records/feedRecords';

test.each<[string, v.GenericSchema, unknown, unknown]>([
  [
    'ranks as texts',
    OfficialLeaderboard,
    { traders: [{ rank: '1', proxyWallet: '0x1' }] },
    { traders: [{ rank: 1 }] },
  ],
  ['a cursor as a number', SocialFeedAnswer, { posts: [], nextCursor: 20 }, { nextCursor: '20' }],
  ['sums as texts', AffiliateSummary, { available: '41.00', pending: null }, { available: 41, pending: 0 }],
  ['ids as numbers', AffiliatePayouts, { payouts: [{ id: 17 }] }, { payouts: [{ id: '17' }] }],
])('what is only shown may come with %s', (_, schema, answer, read) => {
  expect(v.parse(schema, answer)).toMatchObject(read as object);
});

test('a mission whose points come as a text is worth them', () => {
  const campaign = { id: 7, title: 'Trade', status: 'active', task: { points: '25' } };
  expect(normalizeSeasonXpCampaigns([campaign])).toMatchObject([{ id: '7', rewards: { xpPoints: 25 } }]);
});

test('an id that a number can’t hold exactly names nothing', () => {
  expect([0, 'a', 2 ** 60, '', null].map((id) => v.is(IdText, id))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});

test.each([
  [['a'], ['a']],
  [{ data: ['a'] }, ['a']],
  [{ data: null }, []],
  [null, []],
  [{}, []],
  [{ error: 'No' }, undefined],
  ['<html>', undefined],
  [undefined, undefined],
])('the answer %j lists %j', (answer, list) => {
  const read = v.safeParse(listAnswer(knownItems(FilledText)), answer);
  expect(read.success ? read.output : undefined).toEqual(list);
});
