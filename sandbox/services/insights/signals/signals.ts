/*
 * Serves the sandbox's signals as lists and single entries, together with figures on how they
 * turned out. The routes start from signalsOf, and shownSignal gives a signal its public form,
 * which the baskets reuse. The accuracy and backtest routes both build on accuracyOf, applied to
 * one type at a time or to all signals together.
 */
import { notFound } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { marketNames, needMarket } from '../../../world/markets/marketViews.ts';
import {
  alphaOf,
  SIGNAL_KINDS,
  SIGNAL_TYPES,
  type Signal,
  signalsOf,
} from '../../../world/traders/bigTrades.ts';
import { rounded, sumOf } from '../../../world/traders/records.ts';
import { insightsRoutes, listOf, oneOf, pageOf, paging, whole } from '../asked.ts';

/**
 * Leaves out the result and the return, so the feed does not tell how a signal ended; the replay
 * adds them. Outcome and token id are read at the same index and must stay in step.
 */
export function shownSignal(signal: Signal, origin: string) {
  const { market, trade, record } = signal;
  return {
    id: signal.id,
    type: signal.type,
    priority: signal.priority,
    marketId: `polymarket:${market.id}`,
    ...marketNames(market, origin),
    outcome: market.outcomes[trade.outcome],
    tokenId: market.tokenIds[trade.outcome],
    side: trade.side,
    price: trade.price,
    valueUsd: signal.valueUsd,
    traderAddress: record.trader.wallet,
    skillLevel: record.skillLevel,
    timestamp: trade.at,
    ...alphaOf(signal),
  };
}

/** How often signals were right, of those whose market is decided. */
function accuracyOf(type: string, signals: readonly Signal[]) {
  // Open signals count in the total but not in the accuracy. Of 10 signals with 4 open and 3 won,
  // the accuracy is 3 / 6 = 0.5.
  const decided = signals.filter(({ result }) => result !== 'open');
  const correct = decided.filter(({ result }) => result === 'won').length;
  // Accuracy is null while nothing is decided, which keeps "unknown" apart from 0. The average
  // return, by contrast, runs over open signals too, and its divisor is at least 1 so that an
  // empty list does not divide by zero.
  return {
    type,
    total: signals.length,
    decided: decided.length,
    correct,
    accuracy: decided.length > 0 ? rounded(correct / decided.length, 4) : null,
    averageReturnPercent: rounded(
      sumOf(signals, (one) => one.returnPercent) / Math.max(signals.length, 1),
      1,
    ),
  };
}

/** Trades that tell something, and what became of them. */
export function signals(sandbox: Sandbox): void {
  insightsRoutes(sandbox, ({ get }) => {
    const type = oneOf(SIGNAL_TYPES);
    const ofType = (wanted: string) => signalsOf(sandbox).filter((signal) => signal.type === wanted);
    // Builds a new array at each call, so a caller may sort it in place.
    const accuracies = () => SIGNAL_TYPES.map((one) => accuracyOf(one, ofType(one)));

    const feedQuery = { limit: whole(1, 100), minPriority: whole(1, 5), signalTypes: listOf(type) };
    get('/signals/feed', feedQuery, ({ query: { limit, minPriority = 1, signalTypes = [] }, origin }) => {
      const wanted = signalsOf(sandbox).filter(
        (signal) =>
          signal.priority >= minPriority && (signalTypes.length === 0 || signalTypes.includes(signal.type)),
      );
      // Only the limit is handed on, since the feed query takes no cursor.
      return pageOf(
        'signals',
        wanted.map((signal) => shownSignal(signal, origin)),
        { limit },
      );
    });
    get('/signals/replay', { ...paging, signal_type: type }, ({ query, origin }) => {
      const wanted = query.signal_type ? ofType(query.signal_type) : signalsOf(sandbox);
      const replayed = wanted.map((signal) => ({
        ...shownSignal(signal, origin),
        priceNow: signal.priceNow,
        result: signal.result,
        returnPercent: signal.returnPercent,
      }));
      return pageOf('signals', replayed, query);
    });
    get('/signals/thresholds', {}, () => ({ thresholds: SIGNAL_KINDS }));
    get('/signals/accuracy/stats', {}, () => accuracyOf('all', signalsOf(sandbox)));
    // A type with nothing decided sorts as -1 and so comes after one that was wrong every time, at
    // 0.
    get('/signals/accuracy/top', {}, () => ({
      types: accuracies().sort((one, other) => (other.accuracy ?? -1) - (one.accuracy ?? -1)),
    }));
    get('/signals/accuracy/:type', {}, ({ named }) => {
      // The reader made for queries also checks this part of the path; an empty result becomes a
      // not-found answer.
      const wanted = type(named('type'));
      if (!wanted) throw notFound('This kind of signal');
      return accuracyOf(wanted, ofType(wanted));
    });
    get('/signals/backtest', {}, () => {
      const stake = 100;
      const followed = signalsOf(sandbox);
      // The same stake goes on each signal, without compounding: a return of 25 adds 25 dollars
      // and one of -40 takes 40 away. Signals still open count with their present returnPercent.
      const profitUsd = sumOf(followed, ({ returnPercent }) => (stake * returnPercent) / 100);
      return { stakeUsd: stake, trades: followed.length, profitUsd: rounded(profitUsd), types: accuracies() };
    });
    get('/signals/:id', {}, ({ named, origin }) => {
      const signal = signalsOf(sandbox).find(({ id }) => id === named('id'));
      if (!signal) throw notFound('This signal');
      return shownSignal(signal, origin);
    });
    get('/markets/:id/signals', { limit: whole(1, 100), type }, ({ named, query, origin }) => {
      const market = needMarket(sandbox, named('id'));
      // The market is matched by reference, so both sides must come from the same set of market
      // objects.
      const own = signalsOf(sandbox).filter(
        (signal) => signal.market === market && (!query.type || signal.type === query.type),
      );
      return pageOf(
        'signals',
        own.map((signal) => shownSignal(signal, origin)),
        query,
      );
    });
  });
}
