import { View } from 'react-native';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { readFill } from '../../orders/fills';
import type { UpOrDownTradeResult } from '../../orders/roundTradeStore';
import { PositionStrip } from './PositionStrip';
import { TradeBarShell } from './TradeBarShell';
import { TradeFigures } from './TradeFigures';
import { tradeBarStyles as styles } from './tradeBarStyles';
import { getSideLabel, tradeCents, tradeShares, tradeUsd } from './tradeTexts';

interface TradeReceiptBarProps {
  result: UpOrDownTradeResult;
  onDone: () => void;
  onViewOrders: () => void;
}

/** What came of a bet or a sale. */
export function TradeReceiptBar({ result, onDone, onViewOrders }: TradeReceiptBarProps) {
  const { t } = useTranslation();
  const { action, side, receipt, position, failed = false, reason } = result;
  const isSale = action === 'SELL';
  const fill = readFill(receipt);
  const named = { side: getSideLabel(side) };
  const titles = isSale
    ? [t('upOrDown.receipt.sold', 'Sold {{side}}', named), t('upOrDown.receipt.notSold', 'Nothing was sold')]
    : [
        t('upOrDown.receipt.bought', 'Your bet on {{side}} is placed', named),
        t('upOrDown.receipt.notBought', 'No bet was placed'),
      ];
  const advice = isSale
    ? t('upOrDown.receipt.noBuyers', 'There was no buyer. You keep your shares.')
    : t('upOrDown.trade.unfilled', 'No fill within your slippage. Nothing was spent.');
  return (
    <TradeBarShell
      title={titles[fill ? 0 : 1] ?? ''}
      footer={
        <View style={styles.actionRow}>
          <Button
            variant="secondary"
            onPress={onViewOrders}
            testID="upOrDown.receipt.viewOrders"
            style={styles.action}
          >
            {t('upOrDown.trade.viewOrders', 'View Orders')}
          </Button>
          <Button onPress={onDone} testID="upOrDown.receipt.done" style={styles.action}>
            {t('upOrDown.receipt.done', 'Done')}
          </Button>
        </View>
      }
    >
      <View accessibilityLiveRegion="polite" testID="upOrDown.receipt" style={styles.bodyContent}>
        {fill ? (
          <TradeFigures
            figures={[
              // The venue's receipt has none of its fees.
              { label: t('history.beforeFees', 'Before fees'), value: tradeUsd(fill.dollars) },
              { label: t('upOrDown.receipt.shares', 'Shares'), value: tradeShares(fill.shares) },
              { label: t('upOrDown.trade.average', 'Average price'), value: tradeCents(fill.price) },
            ]}
          />
        ) : (
          <Text variant="bodySmall" color="secondary">
            {failed ? (reason ?? t('upOrDown.receipt.refused', 'The venue refused the order.')) : advice}
          </Text>
        )}
        {position && <PositionStrip position={position} />}
      </View>
    </TradeBarShell>
  );
}
