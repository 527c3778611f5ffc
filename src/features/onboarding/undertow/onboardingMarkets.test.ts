import {
  nextOnboardingMarket,
  ONBOARDING_MARKETS,
  type OnboardingMarket,
  pickOnboardingMarket,
} from './onboardingMarkets';
import { stepView } from './useOnboardingStage';

const BEFORE_ALL = Date.parse('2026-10-01T12:00:00Z');
const AFTER_ALL = Date.parse('2030-01-01T00:00:00Z');
const first = () => 0;
const last = () => 1;
const [crypto] = ONBOARDING_MARKETS as [OnboardingMarket];
const idsOf = (markets: readonly OnboardingMarket[]) => new Set(markets.map(({ id }) => id));

test('the first sample is one that is still open, or any when none is', () => {
  const closesToday = Date.parse('2026-12-31T23:59:59Z');
  expect(pickOnboardingMarket(closesToday, first)).toBe(crypto);
  expect(pickOnboardingMarket(closesToday + 1, first).closesOn).toBe('2027-06-30');
  expect(pickOnboardingMarket(AFTER_ALL, last)).toBe(ONBOARDING_MARKETS.at(-1));
  const unreadable = { ...crypto, closesOn: 'soon' };
  expect(pickOnboardingMarket(BEFORE_ALL, first, [unreadable, crypto])).toBe(crypto);
});

test('the next sample is new and of another topic, as long as there is one', () => {
  const next = (current: OnboardingMarket, seen: readonly OnboardingMarket[], now = BEFORE_ALL) =>
    nextOnboardingMarket(current, idsOf(seen), now, first);
  expect(next(crypto, [crypto]).topic).toBe('tech');
  const [, , , ...rest] = ONBOARDING_MARKETS;
  const [robotaxis, novel] = ONBOARDING_MARKETS.filter(({ topic }) => topic === 'tech') as [
    OnboardingMarket,
    OnboardingMarket,
  ];
  expect(next(robotaxis, [crypto, robotaxis, ...rest])).toBe(novel);
  expect(next(robotaxis, ONBOARDING_MARKETS)).toBe(crypto);
  expect(next(crypto, ONBOARDING_MARKETS, AFTER_ALL)).toBe(robotaxis);
  expect(nextOnboardingMarket(crypto, new Set(), BEFORE_ALL, first, [crypto])).toBe(crypto);
});

test('a view moves in tenths and stops short of certainty', () => {
  expect(stepView(0.41, 1)).toBe(0.5);
  expect(stepView(0.3, -1)).toBe(0.2);
  expect([stepView(0.9, 1), stepView(0.99, 1), stepView(0.99, -1)]).toEqual([0.99, 0.99, 0.9]);
  expect([stepView(0.5, 100), stepView(0.5, -100)]).toEqual([0.99, 0.01]);
});
