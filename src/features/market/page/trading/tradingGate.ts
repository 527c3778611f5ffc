import type { SetupReason, TradingReadiness } from '@/core/trading/setup/setupState';
import { t } from '@/ui/language';

type SetupState = 'needs_setup' | 'not_connected' | 'no_balance';

/** What stands between a press on a price and trade entry. */
export type MarketTradingGate =
  | { kind: 'closed'; message: string }
  | { kind: 'self_excluded' }
  | { kind: 'setup'; state: SetupState; reason?: SetupReason | null }
  | { kind: 'ready' };

export interface TradingGateInput {
  isGuest: boolean;
  tradingState: TradingReadiness;
  setupReason?: SetupReason | null;
  noTrading: boolean;
  /** It will take orders again. */
  isPaused?: boolean;
  status?: string;
}

export function resolveMarketTradingGate({
  isGuest,
  tradingState: state,
  setupReason: reason,
  noTrading,
  isPaused,
  status,
}: TradingGateInput): MarketTradingGate {
  if (noTrading) {
    const message =
      status === 'resolved'
        ? t('market.trading.resolved', 'This market has resolved. Trading is closed.')
        : isPaused
          ? t('market.trading.paused', 'Trading is paused. It can go on at any time.')
          : t('hip4.closed.expired', 'Trading is closed while this market waits for its result.');
    return { kind: 'closed', message };
  }
  if (isGuest || state === 'ready' || state === 'loading') return { kind: 'ready' };
  return state === 'self_excluded' ? { kind: 'self_excluded' } : { kind: 'setup', state, reason };
}

/** Nothing that the person could do here would let them buy. */
export const isTradingBlocked = ({ kind }: MarketTradingGate): boolean =>
  kind === 'closed' || kind === 'self_excluded';

const SMALLEST_BUY_USD = 1;

/**
 * The setup knows only the managed account's pocket on the venue, and says "no_balance" before it has read it.
 * Somebody lacks cash only when the account that would pay has been read.
 */
export function applyPayingCash(
  state: TradingReadiness,
  { spendable, isLinked }: { spendable: number | undefined; isLinked: boolean },
): TradingReadiness {
  const isAboutCash = state === 'no_balance' || (state === 'ready' && isLinked);
  if (!isAboutCash) return state;
  return spendable !== undefined && spendable < SMALLEST_BUY_USD ? 'no_balance' : 'ready';
}
