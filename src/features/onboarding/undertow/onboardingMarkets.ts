import type { UndertowTopic } from '@/ui/theme/onboardingColors';

export type OnboardingMarketId =
  | 'bitcoin90k'
  | 'robotaxiCities'
  | 'aiNovel'
  | 'worldSeriesSix'
  | 'germanChampions'
  | 'canadianCup'
  | 'pictureAndDirector'
  | 'tenWeekSong'
  | 'billionFilm'
  | 'usRecession';

/** A market to try the liquid on. Nothing can be traded on it. */
export interface OnboardingMarket {
  id: OnboardingMarketId;
  /** Chooses the colours. */
  topic: UndertowTopic;
  /** Of a "yes". */
  probability: number;
  /** The last day on which it may be asked, in UTC. */
  closesOn: string;
}

export const ONBOARDING_MARKETS: readonly OnboardingMarket[] = [
  { id: 'bitcoin90k', topic: 'crypto', probability: 0.41, closesOn: '2026-12-31' },
  { id: 'robotaxiCities', topic: 'tech', probability: 0.69, closesOn: '2026-12-31' },
  { id: 'aiNovel', topic: 'tech', probability: 0.52, closesOn: '2027-06-30' },
  { id: 'worldSeriesSix', topic: 'sports', probability: 0.55, closesOn: '2026-10-31' },
  { id: 'germanChampions', topic: 'sports', probability: 0.2, closesOn: '2027-05-30' },
  { id: 'canadianCup', topic: 'sports', probability: 0.22, closesOn: '2027-07-01' },
  { id: 'pictureAndDirector', topic: 'culture', probability: 0.52, closesOn: '2027-03-14' },
  { id: 'tenWeekSong', topic: 'culture', probability: 0.32, closesOn: '2026-12-31' },
  { id: 'billionFilm', topic: 'culture', probability: 0.85, closesOn: '2026-12-31' },
  { id: 'usRecession', topic: 'economy', probability: 0.15, closesOn: '2026-12-31' },
];

// A date that can't be read gives NaN, and such a market counts as closed.
const isOpen = ({ closesOn }: OnboardingMarket, now: number) => now <= Date.parse(`${closesOn}T23:59:59Z`);

function pickOne<Market>(pool: readonly Market[], random: () => number): Market | undefined {
  return pool[Math.min(Math.floor(random() * pool.length), pool.length - 1)];
}

/** The first sample of a visit. */
export function pickOnboardingMarket(
  now: number = Date.now(),
  random: () => number = Math.random,
  markets: readonly OnboardingMarket[] = ONBOARDING_MARKETS,
): OnboardingMarket {
  const open = markets.filter((market) => isOpen(market, now));
  const picked = pickOne(open.length > 0 ? open : markets, random);
  if (!picked) throw new Error('There is no market to show');
  return picked;
}

/** Another sample: one of another topic that was not shown yet, as long as there is one. */
export function nextOnboardingMarket(
  current: OnboardingMarket,
  seenIds: ReadonlySet<string>,
  now: number = Date.now(),
  random: () => number = Math.random,
  markets: readonly OnboardingMarket[] = ONBOARDING_MARKETS,
): OnboardingMarket {
  const others = markets.filter(({ id }) => id !== current.id);
  const open = others.filter((market) => isOpen(market, now));
  const fresh = open.filter(({ id }) => !seenIds.has(id));
  const ofOtherTopic = (pool: readonly OnboardingMarket[]) =>
    pool.filter(({ topic }) => topic !== current.topic);
  const pools = [ofOtherTopic(fresh), fresh, ofOtherTopic(open), open, others];
  return pickOne(pools.find((pool) => pool.length > 0) ?? [], random) ?? current;
}
