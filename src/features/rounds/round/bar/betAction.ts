import { formatSpendableUsd } from '@/core/figures';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { getOrderCeiling } from '@/features/trade/buy/pricing/purchaseCost';
import { describeFeeRoom } from '@/features/trade/order/feeRoom';
import type { SwipeActionConfig } from '@/ui/keyboard/SwipeActionSlider';
import { t } from '@/ui/language';
import { getMarketTradeDisabledReason } from '../../orders/roundOrder';
import { getSidePrice } from '../../orders/sides';
import { getAddMoreEstimate } from './addMoreEstimate';
import { getSideLabel, tradeUsd } from './tradeTexts';

/** The round, and the money for a bet on it. */
interface BetTerms {
  market: UpOrDownMarket;
  amount: number;
  /** Dollars as text; null while it is not known. */
  balance: string | null;
}

/** What stands between somebody and their bet. */
interface BetSituation extends BetTerms {
  side: UpOrDownSide;
  needsApproval: boolean;
  isEnabling: boolean;
  isPlacing: boolean;
  placeBet: () => unknown;
  enableTrading: () => void;
  addFunds: () => void;
}

const describeShortage = (balance: string) =>
  t('upOrDown.trade.short', 'You have {{balance}}', { balance: formatSpendableUsd(Number(balance)) });

function describeClosure(market: UpOrDownMarket): string | undefined {
  const reason = getMarketTradeDisabledReason(market);
  if (reason === 'UPCOMING') return t('upOrDown.trade.upcoming', 'Bets open when the round begins');
  return reason === null ? undefined : t('upOrDown.trade.closed', 'This round takes no bets right now');
}

function describeMissing({ amount, balance }: BetTerms): string | undefined {
  if (balance === null) return t('upOrDown.trade.readingBalance', 'Reading your balance…');
  return amount >= 1 ? undefined : t('upOrDown.trade.minimum', 'Bet at least $1');
}

/** For a bet that leaves too little for the venue's fee, which nobody tells before. There may be none. */
export function describeBetRoom(
  { market, amount, balance }: BetTerms,
  side: UpOrDownSide,
): string | undefined {
  const cash = Number(balance);
  return describeFeeRoom({ amount, cash, most: getOrderCeiling(cash, getSidePrice(market, side)) });
}

/** Why the round or the money don't allow a bet, for somebody whose slide came a moment too late. */
export function describeBetObstacle(bet: BetTerms): string | undefined {
  const { market, amount, balance } = bet;
  const obstacle = describeClosure(market) ?? describeMissing(bet);
  if (obstacle !== undefined || balance === null) return obstacle;
  return amount > Number(balance) ? describeShortage(balance) : undefined;
}

/** The bar at the foot of a bet: what is missing, or the slide that places it. */
export function getBetAction(bet: BetSituation): SwipeActionConfig {
  const { market, side, amount, balance } = bet;
  const estimate = getAddMoreEstimate(market, side, amount, null);
  const told = (title: string, subtitle?: string): SwipeActionConfig => ({
    title,
    subtitle,
    presentation: 'action',
    disabled: true,
    testID: 'upOrDown.placeBet',
  });
  const closure = describeClosure(market);
  if (closure) return told(closure);
  if (bet.isEnabling) return told(t('upOrDown.trade.enabling', 'Getting your account ready…'));
  if (bet.needsApproval) {
    return {
      title: t('upOrDown.trade.enable', 'Enable trading'),
      presentation: 'action',
      onPress: bet.enableTrading,
      testID: 'upOrDown.enableTrading',
    };
  }
  if (bet.isPlacing) return told(t('upOrDown.trade.oneMoment', 'One moment…'));
  const missing = describeMissing(bet);
  if (missing) return told(missing);
  if (!estimate)
    return told(t('upOrDown.trade.noPrice', 'There is no price to bet at on this side right now.'));
  if (balance !== null && amount > Number(balance)) {
    return {
      title: t('upOrDown.trade.deposit', 'Add funds'),
      subtitle: describeShortage(balance),
      presentation: 'action',
      onPress: bet.addFunds,
      testID: 'upOrDown.addFunds',
    };
  }
  const payout = tradeUsd(estimate.payout);
  return {
    title: t('upOrDown.trade.slideToBet', 'Slide to bet {{amount}} on {{side}}', {
      amount: tradeUsd(amount),
      side: getSideLabel(side),
    }),
    // There may be no fee: only a refusal tells how much could be bet.
    subtitle: describeBetRoom(bet, side)
      ? t('upOrDown.trade.paysWithoutFee', 'Pays {{payout}} if it wins. Fees may not fit.', { payout })
      : t('upOrDown.trade.pays', 'Pays {{payout}} if it wins', { payout }),
    onConfirm: bet.placeBet,
    testID: 'upOrDown.placeBet',
  };
}
