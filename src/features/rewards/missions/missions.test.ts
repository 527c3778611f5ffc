import type { RawSeasonXpCampaign } from '../season/campaigns';
import { rawSeasonXpCampaign, seasonXpCampaign } from '../season/season.fixture';
import {
  getCampaignAction,
  getCampaignRequirementLabel,
  getCampaignRewardLabel,
  getCampaignStatusLabel,
} from './campaignTexts';
import {
  buildTelegramReviewVerificationUrl,
  getReviewPlatformForCampaign,
  submitReviewVerificationForCampaign,
} from './reviewVerification';

type Changes = Partial<RawSeasonXpCampaign>;
const { task } = rawSeasonXpCampaign();
const asking = (actionType: string): Changes => ({ actionRequirement: { actionType } });
/** Without anything that the app could ask for by itself. */
const plain = (changes: object = {}): Changes => ({
  actionRequirement: undefined,
  task: { ...task, type: 'link', ...changes },
});

test.each<[Changes, string, string]>([
  [{ ...asking('swap'), userState: { status: 'awaiting_review' } }, 'none', 'Awaiting review'],
  [{ userState: { completed: true, status: 'awaiting_review' } }, 'none', 'Awaiting review'],
  [{ userState: { status: 'claimed' } }, 'none', 'Completed'],
  [{ userState: { completed: true } }, 'none', 'Completed'],
  [asking('swap'), 'swap', 'Swap now'],
  [asking('onramp'), 'onramp', 'Add funds'],
  [asking('prediction_trade'), 'prediction_trade', 'Trade predictions'],
  [asking('combo_execution'), 'combo_execution', 'Build combo'],
  [asking('review_ios'), 'verify_with_bot', 'Complete'],
  [asking('custom'), 'open_external', 'Start'],
  [plain({ type: 'review' }), 'verify_with_bot', 'Complete'],
  [plain({ requiresVerification: true, externalUrl: 'https://a.example' }), 'verify_with_bot', 'Complete'],
  [plain({ externalUrl: 'https://a.example' }), 'open_external', 'Open'],
  [plain(), 'none', 'Unavailable'],
])('a mission with %j offers %s: "%s"', (changes, kind, label) => {
  expect(getCampaignAction(seasonXpCampaign(changes))).toEqual({ kind, label, disabled: kind === 'none' });
});

test('rewards and requirements in words', () => {
  const rewardOf = (rewards: object, points = 0) =>
    getCampaignRewardLabel(seasonXpCampaign({ rewards, task: { ...task, points } }));
  expect(rewardOf({ xpPoints: 100, cashBonusUsd: 5 })).toBe('$5 + 100 XP');
  expect(rewardOf({ cashBonusUsd: 2.5 })).toBe('$2.50');
  expect(rewardOf({ xpPoints: 99.9 })).toBe('99 XP');
  expect(rewardOf({})).toBe('0 XP');

  const requirementOf = (requirement: object) =>
    getCampaignRequirementLabel(
      seasonXpCampaign({ actionRequirement: { actionType: 'onramp', ...requirement } }),
    );
  expect(requirementOf({ minAmountUsd: 10, maxCompletionsPerUser: 3 })).toBe('Minimum $10');
  expect(requirementOf({ maxCompletionsPerUser: 3 })).toBe('3 completions max');
  expect(requirementOf({ maxCompletionsPerUser: 1 })).toBeNull();
  expect(getCampaignStatusLabel(seasonXpCampaign({ completionCount: 1 }))).toBe('1 completed');
});

test.each<[string, Changes, string | null]>([
  ['its action', { ...asking('review_android'), metadata: { reviewPlatform: 'ios' } }, 'android'],
  ['its metadata', { ...plain(), metadata: { reviewPlatform: 'android' } }, 'android'],
  [
    'a link in capitals, where its metadata names another store',
    {
      ...plain({ externalUrl: 'HTTPS://PLAY.GOOGLE.COM/store' }),
      metadata: { canonicalReviewPlatform: 'web', reviewPlatform: 'ios' },
    },
    'android',
  ],
  ['its task', plain({ metadata: { canonicalReviewPlatform: 'ios' } }), 'ios'],
  [
    'the first of two links',
    plain({ externalUrl: 'https://play.google.com/?or=https://apps.apple.com/' }),
    'ios',
  ],
  ['its title', { ...plain(), title: 'Rate us in the Play Store' }, 'android'],
  ['nothing', plain(), null],
])('the store of a review is known by %s', (_by, changes, platform) => {
  expect(getReviewPlatformForCampaign(seasonXpCampaign(changes))).toBe(platform);
});

test('only an absolute address takes the place of our own bot', () => {
  const linkWith = (deepLink: string | undefined) =>
    buildTelegramReviewVerificationUrl(seasonXpCampaign({ notification: { deepLink } }), 'a/b');
  const own = 'http://localhost:8787/task-bot?start=xp_review_a%2Fb';
  expect(['/airdrop', '', undefined].map(linkWith)).toEqual([own, own, own]);
  expect(linkWith('https://t.me/other?x=1')).toBe('https://t.me/other?x=1&start=xp_review_a%2Fb');
  expect(linkWith('tg://resolve')).toBe('tg://resolve?start=xp_review_a%2Fb');
});

test('a review that belongs to no store is not submitted', async () => {
  const sent = jest.spyOn(globalThis, 'fetch');
  const sdk = { getConfig: () => ({ baseUrl: 'http://localhost:8787/api' }) };
  await expect(submitReviewVerificationForCampaign(sdk, seasonXpCampaign(plain()))).rejects.toThrow(
    'Review campaign platform could not be determined',
  );
  expect(sent).not.toHaveBeenCalled();
});
