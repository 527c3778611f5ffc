import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { countOf } from '@/core/figures';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { UpOrDownPosition } from '../../orders/roundPositions';
import { tradeBarStyles as styles } from './tradeBarStyles';
import { getSideLabel, getSideMark, tradeShares } from './tradeTexts';
import { useHeldMoneyTexts } from './useHeldMoneyTexts';

interface PositionStripProps {
  position: Pick<UpOrDownPosition, 'side' | 'shares' | 'costBasis'>;
  /** Names the side only. */
  simple?: boolean;
  /** Shows the holding of the other side. */
  onChangeSide?: () => void;
}

/** What somebody holds already, in one line. */
export function PositionStrip({ position, simple = false, onChangeSide }: PositionStripProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { heldUsd, isHidden } = useHeldMoneyTexts();
  const { side, shares, costBasis } = position;
  const holding = simple
    ? t('upOrDown.trade.yourSide', 'Your {{side}} position', { side: getSideLabel(side) })
    : t('upOrDown.trade.holding', {
        count: isHidden ? 2 : countOf(tradeShares(shares)),
        side: getSideMark(side),
        shares: isHidden ? HIDDEN : tradeShares(shares),
        defaultValue_one: '{{side}} · {{shares}} share',
        defaultValue_other: '{{side}} · {{shares}} shares',
      });
  const invested = t('upOrDown.trade.cost', '{{amount}} invested', { amount: heldUsd(costBasis) });
  const texts = (
    <>
      <Text
        variant="bodySmall"
        fontWeight="semiBold"
        style={[tabularFigures, { color: side === 'UP' ? colors.up : colors.down }]}
      >
        {holding}
      </Text>
      <Text variant="bodySmall" color="secondary" style={tabularFigures}>
        {onChangeSide ? `${invested} ⌄` : invested}
      </Text>
    </>
  );
  if (!onChangeSide) {
    return (
      <View testID="upOrDown.existingPosition" style={styles.positionStrip}>
        {texts}
      </View>
    );
  }
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={t('upOrDown.trade.changeSide', 'Change side')}
      onPress={onChangeSide}
      testID="upOrDown.existingPosition"
      style={styles.positionStrip}
    >
      {texts}
    </MotionPressable>
  );
}
