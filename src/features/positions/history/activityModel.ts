import { formatShareCount } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { inEnglish, type Translate } from '@/core/translate';
import type { HistoryEntry } from './historyEntry';
import { finite } from './historyTexts';
import { sayHistoryWord } from './historyWords';

export type ActivityCategory = 'trades' | 'payouts' | 'other';
export type ActivityFilter = 'all' | ActivityCategory;

export function getActivityCategory({ kind }: HistoryEntry): ActivityCategory {
  if (kind === 'trade' || kind === 'order') return 'trades';
  return kind === 'cash' || kind === 'result' ? 'payouts' : 'other';
}

export const matchesActivityFilter = (entry: HistoryEntry, filter: ActivityFilter): boolean =>
  filter === 'all' || filter === getActivityCategory(entry);

/** What came in or went out, in dollars. None when that is not known, or not what the entry is about. */
export function getSignedCashAmount({ kind, action, amount }: HistoryEntry): number | undefined {
  if (kind === 'order') return 0;
  if (kind === 'result') return action === 'Lost' ? 0 : undefined;
  const size = finite(amount);
  if (size === undefined) return undefined;
  if (kind === 'cash' || (kind === 'trade' && action === 'Sold')) return Math.abs(size);
  return kind === 'trade' && action === 'Bought' ? -Math.abs(size) : undefined;
}

/** What the position brought that this entry is about, or has closed. */
export const getActivityPnl = ({ kind, pnl, positionPnl }: HistoryEntry): number | undefined =>
  finite(positionPnl) ?? (kind === 'result' ? finite(pnl) : undefined);

/** "Bought Yes · 1,250 sh at 44¢". */
export function getActivitySubline(
  entry: HistoryEntry,
  hidesShares = false,
  t: Translate = inEnglish,
): string {
  const { kind, action, detail, amountLabel } = entry;
  const outcome = entry.outcome && sayOutcome(entry.outcome, t);
  const said = sayHistoryWord(action, t);
  const shares = hidesShares ? undefined : readFact(entry, 'Shares', formatShareCount);
  if (kind === 'trade') {
    const price = readFact(entry, 'Fill price', writeCents);
    const size =
      shares &&
      (price
        ? t('portfolio.activity.sharesAt', '{{shares}} sh at {{price}}', { shares, price })
        : t('portfolio.activity.shares', '{{shares}} sh', { shares }));
    return joinParts([nameTrade(entry, t), size]);
  }
  if (kind === 'cash') {
    if (action !== 'Payout received') return said;
    return joinParts([
      t('portfolio.activity.collected', 'Collected'),
      outcome && (hasWon(entry) ? t('portfolio.activity.won', '{{outcome}} won', { outcome }) : outcome),
      shares && t('portfolio.activity.shares', '{{shares}} sh', { shares }),
    ]);
  }
  if (kind === 'order') {
    if (amountLabel !== 'No fill') return joinParts([said, outcome, detail]);
    const noFill = t('portfolio.activity.noFill', 'no fill');
    return joinParts([said, outcome, detail?.split(' · ')[0], noFill]);
  }
  if (kind === 'result') {
    if (action !== 'Lost') return joinParts([sayHistoryWord('Closed', t), outcome]);
    return outcome
      ? t('portfolio.activity.lost', '{{outcome}} lost', { outcome })
      : t('portfolio.activity.callLost', 'Call lost');
  }
  return nameTrade(entry, t);
}

/** Whole cents; with their tenth near the ends, where "3¢" for 2.6¢ and "100¢" would be untrue. */
const writeCents = (cents: number) =>
  `${cents < 10 || cents > 99 ? Number(cents.toFixed(1)) : Math.round(cents)}¢`;

function nameTrade({ action, outcome: name }: HistoryEntry, t: Translate): string {
  if (!name) return sayHistoryWord(action, t);
  const outcome = sayOutcome(name, t);
  if (action === 'Bought') return t('portfolio.activity.bought', 'Bought {{outcome}}', { outcome });
  if (action === 'Sold') return t('portfolio.activity.sold', 'Sold {{outcome}}', { outcome });
  return `${sayHistoryWord(action, t)} ${outcome}`;
}

const joinParts = (parts: readonly (string | undefined)[]) => parts.filter((part) => part).join(' · ');

/** A market that ends undecided pays a part of each share. Fees take less than that from a win. */
function hasWon({ facts, amount }: HistoryEntry): boolean {
  const shares = facts.find(({ label }) => label === 'Shares')?.number;
  return !(shares && amount !== undefined && amount / shares < 0.75);
}

/** A fact's figure in English digits, however the device has written it. What is no figure stays as it is. */
function readFact(
  { facts }: HistoryEntry,
  label: string,
  write: (value: number) => string,
): string | undefined {
  const fact = facts.find((one) => one.label === label);
  if (!fact?.value || fact.value === '—') return undefined;
  const value = fact.number ?? Number(fact.value.replace(/[,¢]/g, ''));
  return Number.isFinite(value) ? write(value) : fact.value;
}
