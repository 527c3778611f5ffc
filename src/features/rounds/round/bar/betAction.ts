import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import type { SwipeActionConfig } from '@/ui/keyboard/SwipeActionSlider';
import { t } from '@/ui/language';
import { getMarketTradeDisabledReason } from '../../orders/roundOrder';
import { getAddMoreEstimate } from './addMoreEstimate';
import { getSideLabel, tradeUsd } from './tradeTexts';

/** What stands between somebody and their bet. */
interface BetSituation {
  market: UpOrDownMarket;
  side: UpOrDownSide;
  amount: number;
  /** Dollars as text; null while it is not known. */
  balance: string | null;
  needsApproval: boolean;
  isEnabling: boolean;
  isPlacing: boolean;
  placeBet: () => unknown;
  enableTrading: () => void;
  addFunds: () => void;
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
  const closed = getMarketTradeDisabledReason(market);
  if (closed === 'UPCOMING') return told(t('upOrDown.trade.upcoming', 'Bets open when the round begins'));
  if (closed) return told(t('upOrDown.trade.closed', 'This round takes no bets right now'));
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
  if (balance === null) return told(t('upOrDown.trade.readingBalance', 'Reading your balance…'));
  if (!(amount >= 1)) return told(t('upOrDown.trade.minimum', 'Bet at least $1'));
  if (!estimate)
    return told(t('upOrDown.trade.noPrice', 'There is no price to bet at on this side right now.'));
  if (amount > Number(balance)) {
    return {
      title: t('upOrDown.trade.deposit', 'Add funds'),
      subtitle: t('upOrDown.trade.short', 'You have {{balance}}', { balance: tradeUsd(Number(balance)) }),
      presentation: 'action',
      onPress: bet.addFunds,
      testID: 'upOrDown.addFunds',
    };
  }
  return {
    title: t('upOrDown.trade.slideToBet', 'Slide to bet {{amount}} on {{side}}', {
      amount: tradeUsd(amount),
      side: getSideLabel(side),
    }),
    subtitle: t('upOrDown.trade.pays', 'Pays {{payout}} if it wins', { payout: tradeUsd(estimate.payout) }),
    onConfirm: bet.placeBet,
    testID: 'upOrDown.placeBet',
  };
}
