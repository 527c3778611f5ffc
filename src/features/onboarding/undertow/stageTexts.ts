import type { Translate } from '@/ui/language';
import type { OnboardingMarketId } from './onboardingMarkets';

const QUESTIONS: Record<OnboardingMarketId, (t: Translate) => string> = {
  bitcoin90k: (t) => t('wallet.entry.questions.bitcoin90k', 'Will Bitcoin end 2026 above $90,000?'),
  robotaxiCities: (t) =>
    t('wallet.entry.questions.robotaxiCities', 'Will robotaxis open in five more US cities in 2026?'),
  aiNovel: (t) => t('wallet.entry.questions.aiNovel', 'Will a novel by an AI be a bestseller by mid-2027?'),
  worldSeriesSix: (t) =>
    t('wallet.entry.questions.worldSeriesSix', 'Will the 2026 World Series need six games or more?'),
  germanChampions: (t) =>
    t('wallet.entry.questions.germanChampions', 'Will a German club win the 2027 Champions League?'),
  canadianCup: (t) =>
    t('wallet.entry.questions.canadianCup', 'Will a Canadian team win the 2027 Stanley Cup?'),
  pictureAndDirector: (t) =>
    t('wallet.entry.questions.pictureAndDirector', 'Will the 2027 Best Picture also win Best Director?'),
  tenWeekSong: (t) =>
    t('wallet.entry.questions.tenWeekSong', 'Will a song spend ten weeks at No. 1 in 2026?'),
  billionFilm: (t) => t('wallet.entry.questions.billionFilm', 'Will a 2026 film earn $1 billion in cinemas?'),
  usRecession: (t) => t('wallet.entry.questions.usRecession', 'Will the US enter a recession in 2026?'),
};

export const getQuestion = (id: OnboardingMarketId, t: Translate): string => QUESTIONS[id](t);

export const toPercent = (probability: number): number => Math.round(probability * 100);

/** What to do with the liquid, then how one's own view compares with the market's. */
export function getHint(view: number | null, probability: number, t: Translate): string {
  if (view === null) return t('wallet.entry.undertow.hint', 'Drag the liquid to where you see it');
  const distance = toPercent(view) - toPercent(probability);
  if (distance === 0) return t('wallet.entry.undertow.agree', 'You and the market agree');
  const count = Math.abs(distance);
  return distance > 0
    ? t('wallet.entry.undertow.above', {
        count,
        defaultValue_one: 'You are {{count}} point above the market',
        defaultValue_other: 'You are {{count}} points above the market',
      })
    : t('wallet.entry.undertow.below', {
        count,
        defaultValue_one: 'You are {{count}} point below the market',
        defaultValue_other: 'You are {{count}} points below the market',
      });
}
