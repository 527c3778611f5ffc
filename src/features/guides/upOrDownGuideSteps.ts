import type { Translate } from '@/ui/language';

export interface GuideStep {
  title: string;
  subtitle: string;
  bullets: readonly string[];
  hasIllustration?: boolean;
}

/** Each step in the reader's language. */
export const UP_OR_DOWN_GUIDE_STEPS: readonly ((t: Translate) => GuideStep)[] = [
  (t) => ({
    hasIllustration: true,
    title: t('guide.upOrDown.round.title', 'Up or down?'),
    subtitle: t(
      'guide.upOrDown.round.subtitle',
      'A round asks where one price will stand when its time is up.',
    ),
    bullets: [
      t('guide.upOrDown.round.target', 'The price at the start of the round is the price to beat.'),
      t('guide.upOrDown.round.sides', 'Pick Up if you think it ends higher, Down if lower.'),
    ],
  }),
  (t) => ({
    title: t('guide.upOrDown.price.title', 'The price is the chance'),
    subtitle: t('guide.upOrDown.price.subtitle', 'You buy shares of a side. A winning share pays $1.'),
    bullets: [
      t('guide.upOrDown.price.chance', 'Up at 40¢ means that traders give it a 40% chance.'),
      t(
        'guide.upOrDown.price.example',
        '$10 at 40¢ buys 25 shares. If you are right, they pay $25, before fees.',
      ),
      t('guide.upOrDown.price.moves', 'Prices move until the round closes, and fastest near its end.'),
    ],
  }),
  (t) => ({
    title: t('guide.upOrDown.result.title', 'When time is up'),
    subtitle: t('guide.upOrDown.result.subtitle', 'The closing price decides, and the next round begins.'),
    bullets: [
      t('guide.upOrDown.result.win', 'If you were right, collect your winnings into your cash.'),
      t(
        'guide.upOrDown.result.loss',
        'If not, your shares pay nothing. You never lose more than you put in.',
      ),
      t(
        'guide.upOrDown.result.sell',
        'Changed your mind? You can sell while the round is open and somebody is buying.',
      ),
    ],
  }),
];
