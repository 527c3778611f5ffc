import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { splitOutcome } from './tradeLabels';
import { tradesPanelStyles as styles } from './tradesPanelStyles';
import { TradeMutedText, TradeOutcomeText, TradePriceText, TradeSideDot, TradeSizeText } from './tradeTexts';

/** What one row of the trades panel consists of. */

interface TradeTone {
  color: string;
  label: string;
  icon: 'arrow-up' | 'arrow-down';
}

export function useTradeTone(side: string | undefined): TradeTone {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return side === 'SELL'
    ? { color: colors.down, label: t('sports.terminal.sell', 'Sell'), icon: 'arrow-down' }
    : { color: colors.up, label: t('sports.terminal.buy', 'Buy'), icon: 'arrow-up' };
}

export function TradeSideBadge({ tone: { color, label, icon } }: { tone: TradeTone }) {
  const tint = { backgroundColor: withAlpha(color, 0.1), borderColor: withAlpha(color, 0.24) };
  return (
    <View style={[styles.side, tint]}>
      <TradeSideDot color={color} />
      <NativeIcon name={icon} size={12} color={color} />
      <Text variant="small" fontWeight="semiBold" style={{ color }}>
        {label}
      </Text>
    </View>
  );
}

interface TradeOutcomeBlockProps {
  /** "Lakers · Yes", or the outcome alone. */
  outcome: string;
  /** "5m ago", or nothing. */
  timestampLabel: string;
  isWhale: boolean;
}

export function TradeOutcomeBlock({ outcome, timestampLabel, isWhale }: TradeOutcomeBlockProps) {
  const { t } = useTranslation();
  const { title, tag } = splitOutcome(outcome);
  return (
    <View style={styles.outcome}>
      <View style={styles.line}>
        <TradeOutcomeText>{sayOutcome(title, t)}</TradeOutcomeText>
        {tag !== undefined && (
          <Text
            variant="small"
            fontWeight="bold"
            style={[styles.tag, tag === 'Yes' && styles.tagYes, tag === 'No' && styles.tagNo]}
          >
            {sayOutcome(tag, t)}
          </Text>
        )}
      </View>
      <View style={styles.line}>
        {timestampLabel !== '' && <TradeMutedText numberOfLines={1}>{timestampLabel}</TradeMutedText>}
        {isWhale && (
          <View style={styles.whale}>
            <Text variant="small" fontWeight="bold" color="neon">
              {t('sports.depth.whale', 'WHALE')}
            </Text>
          </View>
        )}
      </View>
    </View>
  );
}

export function TradeValueGroup({
  priceLabel,
  sizeLabel,
  color,
}: {
  priceLabel: string;
  sizeLabel: string;
  color: string;
}) {
  return (
    <View style={styles.value}>
      <TradeSizeText>{sizeLabel}</TradeSizeText>
      <TradePriceText color={color}>{priceLabel}</TradePriceText>
    </View>
  );
}
