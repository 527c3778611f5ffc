import { notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { countReferredTrade } from '../people/referrals.ts';
import { awardXp, xpLogsOf } from '../people/xpLedger.ts';
import { ruledXp } from './season.ts';

/** What somebody can do for the season. */
type Deed = 'prediction_trade' | 'hip4_trade' | 'combo_execution' | 'deposit' | 'swap' | 'x_link';

export interface Mission {
  id: string;
  title: string;
  description: string;
  /** As the app is told: one of the actions that it knows, or none for a mission that only has a link. */
  actionType?: string;
  minAmountUsd?: number;
  xp: number;
  /** What completes it; reviews and visits are told of separately. */
  deeds?: readonly Deed[];
  deepLink?: string;
  externalUrl?: string;
  store?: 'ios' | 'android';
  /** Told as servers did before. */
  isOlder?: boolean;
}

export const MISSIONS: readonly Mission[] = [
  {
    id: 'first-prediction',
    title: 'Make a prediction',
    description: 'Buy or sell any outcome for $2 or more.',
    actionType: 'prediction_trade',
    minAmountUsd: 2,
    xp: 40,
    deeds: ['prediction_trade', 'hip4_trade'],
    deepLink: '/prediction',
  },
  {
    id: 'add-funds',
    title: 'Add funds',
    description: 'Bring $10 or more into your account.',
    actionType: 'onramp',
    minAmountUsd: 10,
    xp: 50,
    deeds: ['deposit'],
    isOlder: true,
  },
  {
    id: 'first-combo',
    title: 'Build a combo',
    description: 'Put several picks into one.',
    actionType: 'combo_execution',
    minAmountUsd: 1,
    xp: 60,
    deeds: ['combo_execution'],
  },
  {
    id: 'first-conversion',
    title: 'Convert a token',
    description: 'Turn one of your tokens into another.',
    actionType: 'swap',
    xp: 30,
    deeds: ['swap'],
    isOlder: true,
  },
  {
    id: 'link-x',
    title: 'Link your X account',
    description: 'People will find you by the name they know.',
    actionType: 'custom',
    xp: 25,
    deeds: ['x_link'],
    deepLink: '/settings/connected-accounts',
  },
  {
    id: 'review-play',
    title: 'Review us on Google Play',
    description: 'Tell others what you think of Nuvra.',
    actionType: 'review_android',
    xp: 75,
    store: 'android',
    externalUrl: 'https://play.google.com/store/apps/details?id=app.nuvra.mobile',
    // No address that a bot could be opened at.
    deepLink: '/airdrop',
  },
  {
    id: 'review-app-store',
    title: 'Review us on the App Store',
    description: 'Tell others what you think of Nuvra.',
    actionType: 'review_ios',
    xp: 75,
    store: 'ios',
    externalUrl: 'https://apps.apple.com/app/nuvra',
  },
  {
    id: 'community',
    title: 'Meet the community',
    description: 'See where people talk about their predictions.',
    xp: 10,
    externalUrl: '/season/community',
    isOlder: true,
  },
];

interface Progress {
  status: 'available' | 'awaiting_review' | 'completed';
  verificationId?: string;
}

const progress = defineState(() => new Map<string, Map<string, Progress>>());
/** The word in a person's link to the community, which says who follows it. */
const visits = defineState(() => new Map<string, string>());

export function progressOf(sandbox: Sandbox, personId: string, missionId: string): Progress {
  const known = progress(sandbox).get(personId) ?? new Map<string, Progress>();
  progress(sandbox).set(personId, known);
  const mine = known.get(missionId) ?? { status: 'available' };
  known.set(missionId, mine);
  return mine;
}

/** Each mission pays once. */
function complete(sandbox: Sandbox, personId: string, { id, title, xp }: Mission): void {
  const mine = progressOf(sandbox, personId, id);
  if (mine.status === 'completed') return;
  mine.status = 'completed';
  awardXp(sandbox, personId, 'campaign', xp, title, '/airdrop');
}

/** Somebody has really done it: the season pays by its rules, and for the missions that it completes. */
export function recordDeed(sandbox: Sandbox, personId: string, deed: Deed, usd = 0): void {
  const isRepeated = deed === 'x_link' && xpLogsOf(sandbox, personId).some(({ action }) => action === deed);
  const xp = isRepeated ? 0 : ruledXp(deed, usd);
  if (xp > 0) awardXp(sandbox, personId, deed, xp, DEED_NAMES[deed]);
  if (deed !== 'deposit' && deed !== 'x_link') countReferredTrade(sandbox, personId, deed, usd);
  for (const mission of MISSIONS) {
    if (mission.deeds?.includes(deed) && usd >= (mission.minAmountUsd ?? 0)) {
      complete(sandbox, personId, mission);
    }
  }
}

const DEED_NAMES: Record<Deed, string> = {
  prediction_trade: 'Prediction',
  hip4_trade: 'Prediction',
  combo_execution: 'Combo',
  deposit: 'Deposit',
  swap: 'Conversion',
  x_link: 'X account linked',
};

/** Somebody says that they have reviewed the app. The same review again is the same verification. */
export function submitReview(
  sandbox: Sandbox,
  personId: string,
  { campaignId, platform }: { campaignId: string; platform: string },
) {
  const mission = MISSIONS.find(({ id }) => id === campaignId);
  if (!mission) throw notFound('This campaign');
  if (mission.store !== platform) {
    throw new Refusal(400, 'INVALID_PLATFORM', 'This campaign asks for no review there.');
  }
  const mine = progressOf(sandbox, personId, mission.id);
  const duplicate = mine.verificationId !== undefined;
  mine.verificationId ??= stableId('review', personId, mission.id);
  if (mine.status === 'available') mine.status = 'awaiting_review';
  return { verification: { id: mine.verificationId, status: 'submitted' }, duplicate };
}

/** The task bot has seen the review. False when nobody has submitted one under this id. */
export function confirmReview(sandbox: Sandbox, verificationId: string): boolean {
  for (const [personId, missions] of progress(sandbox)) {
    for (const [missionId, mine] of missions) {
      const mission = MISSIONS.find(({ id }) => id === missionId);
      if (!mission || mine.verificationId !== verificationId) continue;
      complete(sandbox, personId, mission);
      return true;
    }
  }
  return false;
}

/** The word under which this person visits the community. */
export function visitWordOf(sandbox: Sandbox, personId: string): string {
  const word = stableId('visit', personId);
  visits(sandbox).set(word, personId);
  return word;
}

export function recordVisit(sandbox: Sandbox, word: string): void {
  const personId = visits(sandbox).get(word);
  const mission = MISSIONS.find(({ id }) => id === 'community');
  if (personId && mission) complete(sandbox, personId, mission);
}
