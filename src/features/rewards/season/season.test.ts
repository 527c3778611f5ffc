/*
 * Checks the season's rules from the pure calculations up to the requests. Seasons and campaigns
 * mostly pass through the real schemas first, so the cases also cover how odd server values are
 * read. The last test sends its requests to a sandbox and then replaces the sandbox's answers one
 * after another, so the order of its steps matters.
 */
import { connectSandbox } from '@test/sandbox';
import * as v from 'valibot';
import {
  fetchSeasonXpCampaigns,
  fetchSeasonXpEvents,
  filterCampaignsByPlatform,
  normalizeSeasonXpCampaigns,
  type RawSeasonXpCampaign,
} from './campaigns';
import { rawSeasonXpCampaign, seasonXpBalance, seasonXpCampaign, seasonXpSeason } from './season.fixture';
import {
  fetchSeasonXpBalance,
  fetchSeasonXpSeason,
  SeasonXpSeason,
  selectSeasonAirdropAllocation,
  selectSeasonXpOgStatus,
  selectSeasonXpProfileProgress,
  selectXpForAction,
} from './seasonXp';

/**
 * Parsing the config, instead of writing a finished season, lets damaged rules and figures sent as
 * texts take the same path as a server's answer.
 */
const readSeason = (config: object) => v.parse(SeasonXpSeason, { status: 'active', config });
const withRule = (rule: object) => readSeason({ actionXpRules: { buy: rule } });
/**
 * With this rule $1 earns 10 + floor(5 × 1) = 15, and $2 earns 10 + floor(7.07) = 17. $1000 would
 * earn 10 + 158 = 168 and is held at 100.
 */
const rule = { baseXp: 10, sqrtMultiplier: 5, maxXp: 100 };

// The negative case works out as -20 + floor(1 × 10) = -10, which becomes null and not 0.
// "toString" is there because a plain lookup would find the method every object inherits; only a
// rule of the season's own may count.
test.each<[string, Parameters<typeof selectXpForAction>, number | null]>([
  ['nothing below a dollar', [withRule(rule), 'buy', 0.99], null],
  ['from one dollar on', [withRule(rule), 'buy', 1], 15],
  ['more for more', [withRule(rule), 'buy', 2], 17],
  ['up to the cap', [withRule(rule), 'buy', 1000], 100],
  ['nothing without an amount', [withRule(rule), 'buy'], null],
  ['nothing for a text', [withRule(rule), 'buy', '25' as never], null],
  ['nothing without a cap', [withRule({ ...rule, maxXp: 0 }), 'buy', 25], null],
  [
    'nothing that would be negative',
    [withRule({ baseXp: -20, sqrtMultiplier: 1, maxXp: 50 }), 'buy', 100],
    null,
  ],
  ['nothing by a damaged rule', [withRule({ ...rule, baseXp: 'ten' }), 'buy', 25], null],
  ['nothing for what no season knows', [seasonXpSeason(), 'toString', 25], null],
  ['a link whatever its amount', [seasonXpSeason({ config: { xLinkXp: 50.9 } }), 'x_link'], 50],
  ['a link also where its points come as a text', [readSeason({ xLinkXp: '50.0' }), 'x_link'], 50],
  ['no link without its points', [readSeason({ xLinkXp: 'some' }), 'x_link'], null],
  ['nothing once it is over', [seasonXpSeason({ status: 'ended' }), 'x_link'], null],
  ['nothing without a season', [null, 'x_link'], null],
])('the season pays %s', (_what, given, xp) => {
  expect(selectXpForAction(...given)).toBe(xp);
});

test('figures of a balance', () => {
  // Both figures are rounded down before they are added: 860 + 139 = 999, whereas the raw sum
  // 999.9 hides which of them was cut.
  const balance = seasonXpBalance({ xp: 860.7, xpToNextTier: 139.2, tier: 'silver' });
  expect(selectSeasonXpProfileProgress(balance)).toEqual({ level: 3, xp: 860, nextLevelXp: 999 });
  // "wood" is no known tier, so the level falls back to 1. With no XP and none missing,
  // `nextLevelXp` is still 1, which keeps it above zero for whoever divides by it.
  const start = seasonXpBalance({ xp: 0, xpToNextTier: 0, tier: 'wood' });
  expect(selectSeasonXpProfileProgress(start)).toEqual({ level: 1, xp: 0, nextLevelXp: 1 });
  expect(selectSeasonXpProfileProgress(null)).toEqual({ level: 1, xp: 0, nextLevelXp: 1 });
  // 1199.9 is rounded down to 1199 before the comparison, so it stays short of the mark at 1200.
  expect([1199.9, 1200].map((xp) => selectSeasonXpOgStatus(seasonXpBalance({ xp })))).toEqual([false, true]);

  // No `sharePercent` is given, so the share is worked out: 1234 / 100,000 × 100 = 1.234, shown as
  // 1.23%.
  const allocation = { userWeight: 1234, seasonTotalWeight: 100_000 } as never;
  expect(selectSeasonAirdropAllocation(seasonXpBalance({ airdropAllocation: allocation }))).toEqual({
    weightLabel: '1,234',
    shareLabel: '1.23%',
    poolWeightLabel: '100,000',
  });
  // Without an allocation the own weight also serves as the pool, and 5 of 5 is the whole.
  expect(selectSeasonAirdropAllocation(seasonXpBalance({ weight: 5 })).shareLabel).toBe('100.00%');
  // Here the pool is 0, and the share has to be 0 and not the NaN of 0 / 0.
  expect(selectSeasonAirdropAllocation(null).shareLabel).toBe('0.00%');
});

/**
 * It names neither `type` nor `actionType`, so a requirement found in a test comes from what that
 * test adds. Its 15 points differ from the 40 used elsewhere, which shows the source of a reward.
 */
const task = { id: 't', title: 'T', points: 15 };
const older = (changes: Partial<RawSeasonXpCampaign>): RawSeasonXpCampaign => ({
  id: 'c',
  title: 'C',
  status: 'active',
  task,
  ...changes,
});

test('campaigns of earlier servers read like those of today', () => {
  // Only the earlier names `reward` and `action` are filled in. The 40 XP must therefore reach
  // both the rewards and the task, in place of the task's own 15.
  const [campaign] = normalizeSeasonXpCampaigns([
    older({
      reward: { xp: 40 },
      action: { type: 'onramp', minAmountUsd: 20, deepLink: '/x', externalUrl: 'https://a.example' },
    }),
  ]);
  expect(campaign).toMatchObject({
    rewards: { xpPoints: 40, cashBonusUsd: 0, totalCashBudgetUsd: null },
    actionRequirement: { actionType: 'onramp', minAmountUsd: 20 },
    notification: { deepLink: '/x' },
    userState: { status: 'available', completed: false },
    task: {
      status: 'pending',
      completed: false,
      points: 40,
      externalUrl: 'https://a.example',
      campaignId: 'c',
    },
  });
});

test('a campaign takes its reward, action and status from wherever the server tells them', () => {
  const read = (changes: Partial<RawSeasonXpCampaign>) => normalizeSeasonXpCampaigns([older(changes)])[0];
  expect(read({})?.rewards.xpPoints).toBe(15);
  expect(read({ task: { ...task, points: 0 } })).toMatchObject({
    rewards: { xpPoints: 0 },
    task: { points: 0 },
  });
  // "review" is not a known action, so no requirement is made of it, yet the task keeps the word.
  expect(read({ task: { ...task, type: 'review' } })).toMatchObject({
    actionRequirement: null,
    task: { type: 'review' },
  });
  expect(read({ rewards: { cashBonusUsd: 'abc' } })?.rewards.cashBonusUsd).toBe(0);
  expect(read({ rewards: { cashBonusUsd: '2.5' } })?.rewards.cashBonusUsd).toBe(2.5);
  expect(read({ userState: { status: 'claimed' } })?.task.status).toBe('claimed');
  // An unfamiliar status survives in the user state, while the task, which has a closed set, falls
  // back to "pending".
  expect(read({ userState: { status: 'rejected' } })).toMatchObject({
    userState: { status: 'rejected' },
    task: { status: 'pending' },
  });
  // One bad entry is dropped without failing the whole list.
  expect(normalizeSeasonXpCampaigns([older({ task: undefined }), older({})])).toHaveLength(1);
});

test('an Android phone shows no mission in the other store', () => {
  // Each link goes through the full normalisation, so the filter is tried on the campaigns that
  // screens get.
  const leadingTo = (externalUrl?: string) => seasonXpCampaign({ task: { ...task, externalUrl } });
  const kept = [
    'https://play.google.com/store/apps/details?id=a',
    'https://elsewhere.example',
    undefined,
  ].map(leadingTo);
  expect(filterCampaignsByPlatform([...kept, leadingTo('https://apps.apple.com/app/a')])).toEqual(kept);
});

const sdk = { getConfig: () => ({ baseUrl: 'http://localhost:8787/api' }) };

test('the backend’s answers are read, and its refusals named with their status', async () => {
  const sandbox = connectSandbox();
  // The fault replaces the whole answer, so it serves for odd bodies with status 200 as well as
  // for refusals.
  const answerWith = (status: number, body: unknown) =>
    sandbox.faults.add({ kind: 'error', path: '/api/xp', status, body });
  expect(await fetchSeasonXpSeason(sdk)).toMatchObject({ status: 'active' });
  // The count is that of the sandbox's own campaigns and has to change along with them.
  expect(await fetchSeasonXpCampaigns(sdk)).toHaveLength(8);
  await expect(fetchSeasonXpBalance(sdk)).rejects.toMatchObject({
    message: 'Failed to fetch Season XP balance (401)',
    status: 401,
  });
  answerWith(200, { success: true });
  await expect(fetchSeasonXpBalance(sdk)).rejects.toThrow('Invalid Season XP balance response');
  // This answer has no `data` and no `success`: a list at the top level is enough for campaigns.
  answerWith(200, { campaigns: [rawSeasonXpCampaign()] });
  expect(await fetchSeasonXpCampaigns(sdk)).toEqual([seasonXpCampaign()]);
  // The items are a proper array, so it is `success: false` alone that makes this fail.
  answerWith(200, { success: false, data: { items: [] } });
  await expect(fetchSeasonXpEvents(sdk)).rejects.toThrow('Invalid Season XP events response');
  await expect(fetchSeasonXpSeason({ getConfig: () => ({ baseUrl: '' }) })).rejects.toThrow(
    'Nuvra API baseUrl is not configured',
  );
});
