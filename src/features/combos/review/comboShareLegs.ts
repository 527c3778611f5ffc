import type { ComboGame, ComboMarket } from '../markets/comboMarkets';
import { type ComboLeg, getComboLegPrice, getComboMarketSideOutcome } from '../markets/comboQuote';
import { formatCents, formatKind } from './comboTexts';

/** One leg on the picture of a combo that somebody shares. */
export interface ComboShareLeg {
  label: string;
  side: ComboLeg['side'];
  price: string;
  eventLabel?: string;
  outcomeLabel: string;
  /** What kind of market it is. */
  meta: string;
  iconUrl?: string;
}

export const normalizeShareText = (text: string | null | undefined): string =>
  (text ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

/** What a question says when its Yes, or its No, is picked. */
const READINGS: readonly { question: RegExp; yes: string; no: string }[] = [
  { question: /^will\s+(.+?)\s+win(?:\s+on\s+.+)?$/i, yes: '$1 to win', no: '$1 not to win' },
  { question: /^will\s+.+?\s+end\s+in\s+a\s+draw$/i, yes: 'Draw', no: 'No draw' },
  {
    question: /^(.+?)\s+leading\s+at\s+halftime$/i,
    yes: '$1 leading at halftime',
    no: '$1 not leading at halftime',
  },
  { question: /^exact score:\s*(.+)$/i, yes: 'Exact score $1', no: 'Not $1' },
];

const withoutQuestionMark = (title: string) => title.trim().replace(/\?+$/, '').trim();

/** "Lions to win" says more than "Yes". Nothing for a question that is asked in other words. */
export function readComboQuestion(title: string, side: ComboLeg['side']): string | undefined {
  const question = withoutQuestionMark(title);
  const reading = READINGS.find((known) => known.question.test(question));
  return reading && question.replace(reading.question, side === 'YES' ? reading.yes : reading.no);
}

export function getComboShareOutcomeLabel(market: ComboMarket, side: ComboLeg['side']): string {
  const { label } = getComboMarketSideOutcome(market, side);
  if (label && !['', 'yes', 'no'].includes(normalizeShareText(label))) return label;
  const reading = readComboQuestion(market.title, side);
  if (reading) return reading;
  const statement = withoutQuestionMark(market.title).replace(/^will\s+/i, '');
  const sentence = statement.charAt(0).toUpperCase() + statement.slice(1);
  return side === 'YES' ? sentence : `No: ${sentence}`;
}

export const getComboShareIconUrl = (
  market: ComboMarket,
  _side: ComboLeg['side'],
  game?: ComboGame | null,
): string | undefined => market.imageUrl || game?.imageUrl || undefined;

/** Two capitals in the place of a picture. */
export function getComboSlipFallbackIcon(title: string | null | undefined): string {
  const [first = 'NV', second] = title?.match(/[\p{L}\p{N}]+/gu) ?? [];
  const letters = second ? [...first].slice(0, 1).concat([...second].slice(0, 1)) : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}

/** Finds a market's game by its condition id. */
export const buildComboShareGameMap = (games: readonly ComboGame[]): Map<string, ComboGame> =>
  new Map(
    games.flatMap((game) =>
      Object.values(game.legs).flatMap((markets) =>
        markets.map(({ conditionId }): [string, ComboGame] => [conditionId, game]),
      ),
    ),
  );

export const createComboShareLegs = (
  legs: readonly ComboLeg[],
  games: ReadonlyMap<string, ComboGame>,
): ComboShareLeg[] =>
  legs.map((leg) => {
    const { market, side } = leg;
    const game = games.get(market.conditionId);
    const label = getComboShareOutcomeLabel(market, side);
    return {
      label,
      side,
      price: formatCents(getComboLegPrice(leg)),
      eventLabel: game?.title || undefined,
      outcomeLabel: label,
      meta: formatKind(market.kind),
      iconUrl: getComboShareIconUrl(market, side, game),
    };
  });
