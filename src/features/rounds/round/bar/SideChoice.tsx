import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { isChance } from '@/core/rounds/mergeRounds';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { isDarkTheme } from '@/ui/theme/theme';
import { getSidePrice, SIDES } from '../../orders/sides';
import { tradeBarStyles as styles } from './tradeBarStyles';
import { getSideLabel, tradeCents } from './tradeTexts';

interface SideChoiceProps {
  market: UpOrDownMarket;
  selected: UpOrDownSide | null;
  disabled: boolean;
  onSelect: (side: UpOrDownSide) => void;
}

/** About 8 %. */
const TINT = '14';

/** Up and Down with what a share of each costs now. */
export function SideChoice({ market, selected, disabled, onSelect }: SideChoiceProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  return (
    <View role="radiogroup" style={styles.choices}>
      {SIDES.map((side) => {
        const isUp = side === 'UP';
        const isSelected = selected === side;
        const color = isUp ? theme.colors.up : theme.colors.down;
        const price = getSidePrice(market, side);
        const tint = !isDarkTheme(theme) && { backgroundColor: color + TINT };
        return (
          <MotionPressable
            key={side}
            accessibilityRole="radio"
            accessibilityState={{ selected: isSelected, checked: isSelected }}
            disabled={disabled}
            onPress={() => onSelect(side)}
            testID={isUp ? 'upOrDown.up' : 'upOrDown.down'}
            style={[
              styles.choice,
              isSelected && [styles.selected, isUp ? styles.selectedUp : styles.selectedDown, tint],
            ]}
          >
            <Text variant="body" fontWeight="bold" style={{ color }}>
              {`${isUp ? '↗' : '↘'} ${getSideLabel(side)} ${isSelected ? '✓' : ''}`}
            </Text>
            <Text variant="caption" style={[tabularFigures, { color }]}>
              {t('upOrDown.trade.sharePrice', '{{price}} per share', {
                price: isChance(price) ? tradeCents(price) : '—',
              })}
            </Text>
          </MotionPressable>
        );
      })}
    </View>
  );
}
