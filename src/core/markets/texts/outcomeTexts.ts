import type { UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { type Translate, translate } from '@/core/translate';
import type { ParsedOutcome } from '../outcomes/marketOutcomes';

/** "Lakers · No" is the answer "No" about "Lakers". Every other name is an answer by itself. */
export function splitAnswer(name: string): { answer: string; about?: string } {
  const [, about, answer = name] = /^(.+) · (yes|no)$/i.exec(name.trim()) ?? [];
  return { answer, about };
}

/**
 * An outcome's name in the person's language. The venue says "Yes", "No", "Up" and "Down" in English, "No" also behind an
 * answer: "Lakers · No". Other names are its own. Names are kept and compared in English: only what is drawn goes through here.
 */
export function sayOutcome(name: string, t: Translate = translate): string {
  const { answer, about } = splitAnswer(name);
  const said = sayAnswer(answer, t);
  return about === undefined ? said : `${about} · ${said}`;
}

function sayAnswer(answer: string, t: Translate): string {
  switch (answer.trim().toLowerCase()) {
    case 'yes':
      return t('prediction.common.yes', 'Yes');
    case 'no':
      return t('prediction.common.no', 'No');
    case 'up':
      return t('upOrDown.side.up', 'Up');
    case 'down':
      return t('upOrDown.side.down', 'Down');
    default:
      return answer;
  }
}

/** The market that an outcome belongs to. Its condition counts only where the outcome names no market. */
export function findOutcomeMarket<Market extends Pick<UnifiedMarket, 'id' | 'chain'>>(
  markets: readonly Market[],
  { marketId, conditionId }: Pick<ParsedOutcome, 'marketId' | 'conditionId'>,
): Market | undefined {
  return markets.find(({ id, chain }) =>
    marketId ? id === marketId : conditionId !== undefined && chain.conditionId === conditionId,
  );
}

const number = '([\\d.,]+)';
const below = new RegExp(`^below\\s+${number}$`, 'i');
const above = new RegExp(`^above\\s+${number}$`, 'i');
const between = new RegExp(`^${number}\\s+to\\s+${number}$`, 'i');
const priceQuestion = /\$|\b(price|market cap)\b/i;

/**
 * An outcome's name as people would say it. Price markets name theirs by an arrow or by bare numbers: "↓ $90,000"
 * reads "Falls to $90,000" where the question asks for that.
 */
export function getOutcomeDisplayLabel(label: string, question = ''): string {
  const text = label.trim();
  const [, arrow, amount] = /^([↑↓])\s*(\$[\d.,]+)$/.exec(text) ?? [];
  if (amount && asksFor(question, amount)) {
    if (arrow === '↓' && /\b(dip|fall|drop) to\b/i.test(question)) return `Falls to ${amount}`;
    if (arrow === '↑' && /\b(hit|reach|rise to)\b/i.test(question)) return `Rises to ${amount}`;
  }
  // "Draw (Everton vs. Chelsea)": the question stands above it.
  if (/^draw \(.+\)$/i.test(text)) return 'Draw';
  // Points, degrees and percents are counted in the same words.
  const format = priceQuestion.test(question) ? formatDollars : (written: string) => written;
  const under = below.exec(text)?.[1];
  if (under) return `Below ${format(under)}`;
  const over = above.exec(text)?.[1];
  if (over) return `Above ${format(over)}`;
  const [, from, to] = between.exec(text) ?? [];
  return from && to ? `${format(from)} - ${format(to)}` : text;
}

/** "$90,000" is not asked for by "$90,000,000". */
const asksFor = (question: string, amount: string): boolean =>
  question
    .split(amount)
    .slice(1)
    .some((rest) => !/^[.,]?\d/.test(rest));

function formatDollars(written: string): string {
  const value = Number(written.replaceAll(',', ''));
  if (Number.isNaN(value)) return written;
  if (Math.abs(value) >= 1000) return `$${(value / 1000).toFixed(1)}K`;
  return `$${Number(value.toFixed(2))}`;
}
