import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { PnlTone } from '@/frame/docks/globalDock';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { LARGEST_FONT_SCALE_IN_A_ROW } from '../rows/fontScale';
import { PnlText } from '../rows/PnlText';
import type { ShownFigures } from '../rows/shownFigures';
import { type ComboMetric, getComboFacts, getComboMetrics, isLiveCombo } from './comboTexts';

interface ComboHoldingsProps {
  position: PredictionPosition;
  shown: ShownFigures;
  hidden: boolean;
}

interface Metric extends ComboMetric {
  tone?: PnlTone;
  detail?: string;
}

/** The figures of a held combo. */
export function ComboHoldings({ position, shown, hidden }: ComboHoldingsProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isStacked = useAppDimensions().fontScale > LARGEST_FONT_SCALE_IN_A_ROW;
  const facts = getComboFacts(position, hidden, t);
  const { cost, outlook } = getComboMetrics(position, hidden, t);
  const metrics: Metric[] = [
    cost,
    {
      key: 'value',
      label: position.comboValueEstimated
        ? t('prediction.positionRow.metrics.estimatedSellValue', 'Est. sell value')
        : t('prediction.positionRow.metrics.value', 'Value'),
      figure: shown.value,
    },
    {
      key: 'pnl',
      label: isLiveCombo(position)
        ? t('prediction.positionRow.metrics.unrealizedPnl', 'Unrealized P/L')
        : t('prediction.positionRow.metrics.pl', 'P/L'),
      figure: shown.pnl,
      tone: shown.pnlTone,
      detail: shown.pnlPercent,
    },
    ...outlook,
  ];
  return (
    <View style={styles.section}>
      <Text variant="bodySmall" color="primary" fontWeight="semiBold" accessibilityRole="header">
        {t('prediction.positionRow.comboPosition', 'Position')}
      </Text>
      {facts.length > 0 && (
        <Text variant="caption" color="secondary" style={styles.figures}>
          {facts.join(' · ')}
        </Text>
      )}
      <View style={styles.grid}>
        {metrics.map(({ key, label, figure, tone, detail }) => (
          <View key={key} style={[styles.metric, isStacked && styles.wide]}>
            <Text variant="caption" color="secondary">
              {label}
            </Text>
            {tone ? (
              <>
                <PnlText variant="bodySmall" tone={tone}>
                  {figure}
                </PnlText>
                {detail && <PnlText tone={tone}>{detail}</PnlText>}
              </>
            ) : (
              <Text
                variant="bodySmall"
                color="primary"
                fontWeight="semiBold"
                numberOfLines={1}
                style={styles.figures}
                testID={`prediction.combo.${key}`}
              >
                {figure}
              </Text>
            )}
          </View>
        ))}
      </View>
      {position.comboValueEstimated && (
        <View style={styles.note}>
          <NativeIcon name="information-circle-outline" size={14} color={colors.tertiaryText} />
          <Text variant="caption" color="tertiary" style={styles.noteText}>
            {t(
              'prediction.positionRow.comboEstimateNote',
              'Estimated from current leg prices. Your sell quote may differ.',
            )}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  section: { gap: theme.spacing.sm },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.lg,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  metric: { width: '50%', gap: 2, paddingRight: theme.spacing.sm },
  wide: { width: '100%' },
  figures: { ...tabularFigures },
  note: { flexDirection: 'row', gap: theme.spacing.xs },
  noteText: { flex: 1 },
}));
