import { HIDDEN } from '@/core/assets/formatters/hidden';
import { buildShareCardMessage, shareCardHasSensitiveData } from '../shareMessage';
import { createComboShareCard } from './comboCard';
import { createPredictionPositionShareCard } from './positionCard';
import { createPredictionRecordShareCard } from './recordCard';
import type { ShareCardModel } from './shareCard';
import { createPredictionTradeShareCard } from './tradeCard';
import { withoutPrivateValues } from './withoutPrivateValues';

const figures = { shares: 713, avgPrice: 0.4, invested: 285.2, value: 641.7, pnl: 356.5, pnlPercent: 125 };
const combo = { title: 'Two', legs: [{}, {}], odds: '3.2×' };
const record = {
  range: '30d',
  calls: 4,
  wins: 3,
  currentStreak: 3,
  tape: [],
  topCalls: [{ title: 'Will it?', returnPct: 80 }],
} as const;

// A card also says when it was made, with thousandths of a second: figures are looked for with what stands before them.
test.each<[string, ShareCardModel, secret: RegExp, known: string]>([
  [
    'a position',
    createPredictionPositionShareCard({ question: 'Will it?', outcome: 'Yes', ...figures }),
    /\$(356|285)/,
    '+125.0%',
  ],
  [
    'a round',
    createPredictionPositionShareCard({
      question: 'Bitcoin Up or Down - June 5, 10AM ET',
      outcome: 'Up',
      ...figures,
    }),
    /\$(356|285)|"713/,
    'Bitcoin',
  ],
  [
    'a trade',
    createPredictionTradeShareCard({ title: 'Will it?', price: 0.4, size: 713, value: 285.2 }),
    /\$285|"713/,
    '40¢',
  ],
  [
    'a combo',
    createComboShareCard({
      ...combo,
      stake: '$28.40',
      estimatedReturn: '$91.00',
      payoffLabel: '$28.40 in, worth $35.50 now',
    }),
    /28\.40|91\.00|35\.50/,
    '3.2×',
  ],
  [
    'a record',
    createPredictionRecordShareCard({
      ...record,
      topCalls: [...record.topCalls],
      tape: [],
      realizedPnl: 356.5,
    }),
    /356\.5/,
    'Will it?',
  ],
])('%s is shown without what its owner hides', (_name, card, secret, known) => {
  expect(JSON.stringify(card)).toMatch(secret);
  expect(shareCardHasSensitiveData(card)).toBe(true);

  const shown = withoutPrivateValues(card);
  expect(JSON.stringify(shown)).not.toMatch(secret);
  expect(JSON.stringify(shown)).toContain(known);
  expect(shareCardHasSensitiveData(shown)).toBe(false);
});

test('there is nothing to hide in a combo without a stake, nor in a record without a profit', () => {
  expect(shareCardHasSensitiveData(createComboShareCard(combo))).toBe(false);
  const loss = createPredictionRecordShareCard({
    range: 'all',
    calls: 1,
    wins: 0,
    currentStreak: 0,
    realizedPnl: -9,
  });
  expect(shareCardHasSensitiveData(loss)).toBe(false);
});

test('a message leaves a hidden figure out', () => {
  const hero = { value: '$12.00', label: 'Profit', tone: 'up', private: true } as const;
  const shown = withoutPrivateValues({ kind: 'prediction-position', headline: 'Mine', hero });
  expect(shown.hero.value).toBe(HIDDEN);
  expect(buildShareCardMessage(shown, 'URL')).toBe('Mine\nOpen this Nuvra card:\nURL');
});
