import type { Sandbox } from '../../sandbox.ts';
import { DAY } from '../markets/catalogue/worldModel.ts';
import { costOf, type Holding, profitAt, worthOf } from '../traders/holdings.ts';
import { needRecord, sumOf, type TraderRecord } from '../traders/records.ts';
import type { Member } from './members.ts';

/** How far back the periods of the boards and records reach. */
export const PERIODS = { DAY, WEEK: 7 * DAY, MONTH: 30 * DAY, ALL: Number.POSITIVE_INFINITY } as const;

/** The categories of the boards, by the tag of their events. */
export const CATEGORIES = {
  OVERALL: undefined,
  POLITICS: 'politics',
  SPORTS: 'sports',
  CRYPTO: 'crypto',
  CULTURE: 'culture',
  MENTIONS: 'mentions',
  WEATHER: 'weather',
  ECONOMICS: 'economy',
  TECH: 'tech',
  FINANCE: 'finance',
} as const;

export const recordOfMember = (sandbox: Sandbox, { walletAddress }: Member): TraderRecord =>
  needRecord(sandbox, walletAddress, undefined);

const isAbout = (tag: string | undefined) => (holding: Holding) =>
  tag === undefined || holding.market.event.tags.includes(tag);

/** What was made and moved over the latest span, in all markets or in those with a tag. */
export function resultsOver(record: TraderRecord, span: number, tag?: string) {
  const from = record.at - span;
  const holdings = [...record.closed, ...record.open].filter(isAbout(tag));
  const profit = (at: number) => sumOf(holdings, (holding) => profitAt(holding, at, record.at));
  const bought = holdings.filter(({ openedAt }) => openedAt > from);
  const sold = holdings.filter(({ closedAt = 0 }) => closedAt > from);
  return { pnl: profit(record.at) - profit(from), vol: sumOf(bought, costOf) + sumOf(sold, worthOf) };
}

/** The calls that were closed in the latest span, oldest first. */
export const callsOver = (record: TraderRecord, span: number, tag?: string): Holding[] =>
  record.closed.filter((holding) => (holding.closedAt ?? 0) > record.at - span && isAbout(tag)(holding));

/** From 0 to 100: how close somebody came to being right as often as the prices that they paid said. */
export function calibrationOf(calls: readonly Holding[]): number {
  if (calls.length === 0) return 0;
  const expected = sumOf(calls, ({ avgPrice }) => avgPrice) / calls.length;
  const seen = sumOf(calls, ({ price }) => price) / calls.length;
  return Number((100 - Math.abs(seen - expected) * 100).toFixed(1));
}
