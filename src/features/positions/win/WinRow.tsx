import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatShareCount, formatSignedUsd, formatUsd } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MarketArtwork } from '@/ui/display/MarketArtwork';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getWinColor } from '../chips/scoreboardColors';
import { getCallState } from '../rows/callTexts';

/** A smaller profit would read as $0.00. */
const LEAST_PROFIT = 0.005;

/** One position that is paid out: the call, what it pays, and what that is more than it cost. */
export function WinRow({
  position,
  isHidden,
  testID,
}: {
  position: PredictionPosition;
  isHidden: boolean;
  testID: string;
}) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { icon, question, outcomeLabel, size, stake, costUnavailable, potentialPayout } = position;
  const profit = costUnavailable ? 0 : potentialPayout - stake;
  const accent = getWinColor(theme);
  return (
    <View style={styles.row} testID={testID} accessible>
      <MarketArtwork url={icon} size={ARTWORK} />
      <View style={styles.call}>
        <Text variant="bodySmall" color="primary" fontWeight="semiBold" numberOfLines={2}>
          {question}
        </Text>
        <View style={styles.outcome}>
          {getCallState(position) === 'won' && (
            <NativeIcon name="checkmark-circle" size={theme.sizes.iconSm} color={accent} />
          )}
          <Text variant="caption" color="secondary" numberOfLines={1} style={styles.outcomeText}>
            {t('prediction.winSheet.outcome', '{{outcome}} · {{shares}} sh', {
              outcome: sayOutcome(outcomeLabel, t),
              shares: isHidden ? HIDDEN : formatShareCount(size),
            })}
          </Text>
        </View>
      </View>
      <View style={styles.payout}>
        <Text variant="bodySmall" color="primary" fontWeight="semiBold" style={tabularFigures}>
          {isHidden ? HIDDEN : formatUsd(potentialPayout)}
        </Text>
        {!isHidden && profit > LEAST_PROFIT && (
          <Text variant="caption" align="right" style={[tabularFigures, { color: accent }]}>
            {t('prediction.winSheet.profit', '{{amount}} profit', { amount: formatSignedUsd(profit) })}
          </Text>
        )}
      </View>
    </View>
  );
}

const ARTWORK = responsiveSize(40);

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  call: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  outcome: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  outcomeText: { flex: 1 },
  /** In large type its lines wrap, so that the question keeps its place. */
  payout: { maxWidth: '45%', alignItems: 'flex-end' },
}));
