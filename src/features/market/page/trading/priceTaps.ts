import { formatMarketPrice } from '@/core/figures';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { formatPayout } from '@/core/markets/texts/priceTexts';
import { t } from '@/ui/language';
import type { TradeSide } from '../../model/selection';
import { isTradingBlocked, type MarketTradingGate } from './tradingGate';

interface PriceTapContext {
  gate: MarketTradingGate;
  isTradingLoading: boolean;
  openTradeSheet(outcome: ParsedOutcome, side: TradeSide, options?: { limitPrice: number }): void;
  onEnableTrading(): void;
  onDeposit(): void;
}

/** Sends a press on a price to the one thing that helps. */
export function routePriceTap(
  context: PriceTapContext,
  outcome: ParsedOutcome | undefined,
  side: TradeSide,
  limitPrice?: number,
): 'trade' | 'setup' | 'deposit' | 'blocked' {
  const { gate } = context;
  if (!outcome || isTradingBlocked(gate)) return 'blocked';
  if (gate.kind === 'setup' && gate.state === 'no_balance') {
    context.onDeposit();
    return 'deposit';
  }
  if (gate.kind === 'setup') {
    context.onEnableTrading();
    return 'setup';
  }
  if (context.isTradingLoading) return 'blocked';
  context.openTradeSheet(outcome, side, limitPrice === undefined ? undefined : { limitPrice });
  return 'trade';
}

export interface BinaryTradeButton {
  label: string;
  price: string;
  payout?: string;
}

export function buildBinaryTradeButtons({
  yesPrice,
  noPrice,
  heldSides,
}: {
  yesPrice?: number;
  noPrice?: number;
  heldSides: ReadonlySet<TradeSide>;
}): { yes: BinaryTradeButton; no: BinaryTradeButton } {
  const button = (side: TradeSide, outcome: string, price?: number) => ({
    label: heldSides.has(side)
      ? t('market.trade.buyMore', 'Buy more {{outcome}}', { outcome })
      : heldSides.size > 0
        ? t('assistant.outcome.buyLabel', 'Buy {{outcome}}', { outcome })
        : outcome,
    price: formatMarketPrice(price),
    payout: formatPayout(price),
  });
  return {
    yes: button('YES', t('prediction.common.yes', 'Yes'), yesPrice),
    no: button('NO', t('prediction.common.no', 'No'), noPrice),
  };
}

/** The likeliest first; equals keep their order. */
export function sortOutcomesByChance<Outcome extends { probability?: number }>(
  outcomes: readonly Outcome[],
): Outcome[] {
  return [...outcomes].sort((one, other) => (other.probability || 0) - (one.probability || 0));
}
