import * as v from 'valibot';
import { anyRecord, Figure, KnownFigure, maybe, validItems } from '@/core/schemas';
import { SERVER_URL } from '@/core/sdk/environment';
import { noteSender, sendToBackend } from '@/core/sdk/sendToBackend';
import type { Translate } from '@/core/translate';
import type { PnlHistoryRange, PnlPoint } from '../header/headerRecords';

/** In the order of the pills that choose one. */
export const PNL_HISTORY_RANGES = ['1D', '1W', '1M', '3M', 'ALL'] as const satisfies PnlHistoryRange[];

export const getPnlRangeLabel = (range: PnlHistoryRange, t: Translate): string =>
  range === 'ALL' ? t('trader.record.all', 'All') : range;

/** The range in words, as they stand behind an amount. */
export function getPnlPeriodText(range: PnlHistoryRange, t: Translate): string {
  switch (range) {
    case '1D':
      return t('portfolio.period.day', 'past day');
    case '1W':
      return t('portfolio.period.week', 'past week');
    case '1M':
      return t('portfolio.period.month', 'past month');
    case '3M':
      return t('portfolio.period.quarter', 'past 3 months');
    default:
      return t('portfolio.period.all', 'all time');
  }
}

/** How an account's profit moved over a period. Money is in dollars. */
export interface PnlHistory {
  range: PnlHistoryRange;
  points: PnlPoint[];
  profit: number;
  percent?: number;
  /** Open Hyperliquid positions count for nothing in it. */
  hip4RealizedOnly: boolean;
}

/** The backend's name for what the portfolio shows: "all", "nuvra" or a linked account's id. */
export const toPnlHistoryAccount = (selection: string): string => (selection === 'mpc' ? 'nuvra' : selection);

const Point = v.pipe(
  v.object({ t: KnownFigure, pnl: KnownFigure }),
  v.transform(({ t, pnl }): PnlPoint => ({ time: t, value: pnl })),
);

const Answer = v.pipe(
  v.object({
    range: v.picklist(PNL_HISTORY_RANGES),
    profit: KnownFigure,
    points: validItems(Point),
    percent: Figure,
    coverage: maybe(anyRecord()),
  }),
  v.transform(
    ({ coverage, ...history }): PnlHistory => ({
      ...history,
      hip4RealizedOnly: coverage?.hip4 === 'realized_only',
    }),
  ),
);

/** Undefined for an answer that can't be relied on. */
export function parsePnlHistory(answer: unknown): PnlHistory | undefined {
  const read = v.safeParse(Answer, answer);
  return read.success ? read.output : undefined;
}

export async function fetchPortfolioPnlHistory(
  range: PnlHistoryRange,
  account: string,
  signal?: AbortSignal,
): Promise<PnlHistory> {
  const sender = await noteSender();
  if (!sender.token) throw new Error('Sign in again to load portfolio history.');
  const query = new URLSearchParams({ range, account });
  const address = `${SERVER_URL}/v1/predictions/portfolio/pnl-history?${query}`;
  return await sendToBackend(address, { sender, signal }, async (response) => {
    if (!response.ok) {
      const { status } = response;
      throw Object.assign(new Error(`Portfolio history unavailable (${status})`), { status });
    }
    const history = parsePnlHistory(await response.json());
    if (!history) throw new Error('Portfolio history response was invalid');
    return history;
  });
}

/** What stands beside the total value. */
export interface HeroDelta {
  /** In dollars. */
  delta?: number;
  deltaPercent?: number;
  deltaLabel: string;
}

/** `fallback` is shown as long as there is no history to speak of. */
export function getHeroDelta(
  {
    history,
    range,
    fallback,
  }: {
    /** Can still be that of another range, which stays on screen while a new one loads. */
    history: PnlHistory | undefined;
    range: PnlHistoryRange;
    fallback: HeroDelta;
  },
  t: Translate,
): HeroDelta {
  if (!history || history.points.length < 2) return fallback;
  const deltaLabel = getPnlPeriodText(range, t);
  if (history.range !== range) return { deltaLabel };
  return { delta: history.profit, deltaPercent: history.percent, deltaLabel };
}
