import { type StyleProp, type TextStyle, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { StaticSparkline } from '@/ui/charts/StaticSparkline';
import { useHasLargeText } from '@/ui/layout/largeText';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { cardStyles } from './cardStyles';

interface WalletCardHeroProps {
  heroLabel: string;
  heroValue: string;
  /** Absent for a figure that is no gain or loss. */
  heroPnlPositive?: boolean;
  heroSecondaryLabel: string;
  heroSecondaryValue: string;
  heroSecondaryValueStyle?: StyleProp<TextStyle>;
  chartValues: readonly number[];
  accessibilityLabel: string;
}

/** The figure that counts most on the card of a wallet, beside its line. */
export function WalletCardHero({
  heroLabel,
  heroValue,
  heroPnlPositive,
  heroSecondaryLabel,
  heroSecondaryValue,
  heroSecondaryValueStyle,
  chartValues,
  accessibilityLabel,
}: WalletCardHeroProps) {
  const { colors } = useUnistyles().theme;
  const hasLargeText = useHasLargeText();
  return (
    <View style={cardStyles.heroRow}>
      <View style={[cardStyles.hero, hasLargeText && cardStyles.wholeRow]}>
        <Text variant="small" color="secondary">
          {heroLabel}
        </Text>
        <Text
          variant="balance"
          fontWeight="bold"
          numberOfLines={1}
          adjustsFontSizeToFit
          style={heroPnlPositive === false ? cardStyles.negative : cardStyles.positive}
          testID="trader.card.hero"
        >
          {heroValue}
        </Text>
        <Text variant="small" color="secondary" style={tabularFigures}>
          {heroSecondaryLabel}{' '}
          <Text variant="small" fontWeight="semiBold" style={heroSecondaryValueStyle}>
            {heroSecondaryValue}
          </Text>
        </Text>
      </View>
      <StaticSparkline
        series={chartValues}
        color={colors.primary}
        fillOpacity={0.24}
        strokeWidth={2.5}
        accessibilityLabel={accessibilityLabel}
        style={CHART}
      />
    </View>
  );
}

const CHART = { width: 148, height: 76 } as const;
