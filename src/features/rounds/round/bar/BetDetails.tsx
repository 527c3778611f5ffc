import { View } from 'react-native';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { getTick, getUpOrDownBuyLimitPrice } from '../../orders/roundOrder';
import type { UpOrDownPosition } from '../../orders/roundPositions';
import type { RoundTrade } from '../useRoundTrade';
import { getAddMoreEstimate } from './addMoreEstimate';
import { TradeDetails } from './TradeFigures';
import { tradeBarStyles as styles } from './tradeBarStyles';
import { tradeCents, tradeShares, tradeUsd } from './tradeTexts';

/** Percent. */
const SLIPPAGES = [1, 3, 5, 10];

interface BetDetailsProps {
  market: UpOrDownMarket;
  side: UpOrDownSide;
  held: UpOrDownPosition | undefined;
  trade: Pick<RoundTrade, 'betAmount' | 'betSlippage' | 'setBetSlippage'>;
}

/** What a bet comes to, and how far its price may move before it is dropped. */
export function BetDetails({ market, side, held, trade }: BetDetailsProps) {
  const { t } = useTranslation();
  const { betAmount, betSlippage, setBetSlippage } = trade;
  const estimate = getAddMoreEstimate(market, side, betAmount, held);
  const fee = (market.feeRateBps ?? 0) / 100;
  return (
    <View style={styles.details}>
      {estimate && (
        <TradeDetails
          details={[
            {
              label: estimate.existing
                ? t('upOrDown.trade.sharesAfter', 'Shares after this bet')
                : t('upOrDown.trade.sharesAbout', 'Shares, about'),
              value: tradeShares(estimate.shares),
            },
            { label: t('upOrDown.trade.average', 'Average price'), value: tradeCents(estimate.averagePrice) },
            {
              label: t('upOrDown.trade.highest', 'Highest price'),
              value: tradeCents(getUpOrDownBuyLimitPrice(estimate.price, betSlippage, getTick(market))),
            },
            { label: t('upOrDown.trade.payout', 'Payout if it wins'), value: tradeUsd(estimate.payout) },
            ...(fee > 0 ? [{ label: t('upOrDown.trade.fee', 'Venue fee, up to'), value: `${fee}%` }] : []),
          ]}
        />
      )}
      <Text variant="caption" color="secondary">
        {t('upOrDown.trade.slippage', 'The price may rise by')}
      </Text>
      <View role="radiogroup" style={styles.presets}>
        {SLIPPAGES.map((percent) => (
          <MotionPressable
            key={percent}
            accessibilityRole="radio"
            accessibilityState={{ selected: betSlippage === percent, checked: betSlippage === percent }}
            onPress={() => setBetSlippage(percent)}
            testID={`upOrDown.slippage.${percent}`}
            style={[styles.preset, betSlippage === percent && styles.selected]}
          >
            <Text variant="bodySmall" fontWeight="semiBold">{`${percent}%`}</Text>
          </MotionPressable>
        ))}
      </View>
    </View>
  );
}
