import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatSignedPercent, formatSignedUsd, formatUsd } from '@/core/figures';
import { getSignedColor } from '@/features/positions/chips/scoreboardColors';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { AmountText } from '@/ui/text/AmountText';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { PnlChartModel, PortfolioDataStatus } from './headerRecords';
import { PortfolioPnlChart } from './PortfolioPnlChart';
import { getAmountText, isAmountKnown } from './shownAmount';

interface PortfolioValueHeroProps {
  totalValue: number;
  status: PortfolioDataStatus;
  delta?: number;
  deltaPercent?: number;
  /** The period of the change. */
  deltaLabel: string;
  isBalanceHidden: boolean;
  chart?: PnlChartModel;
}

/** What everything is worth, and what it has gained or lost in a period. */
export function PortfolioValueHero({
  totalValue,
  status,
  chart,
  isBalanceHidden,
  ...change
}: PortfolioValueHeroProps) {
  const { t } = useTranslation();
  const isKnown = isAmountKnown(status);
  const total = getAmountText(totalValue, status, isBalanceHidden);
  return (
    <View style={styles.hero} testID="portfolio.value-hero">
      <View>
        {/* Beside the caption, so that a failed refresh moves nothing. */}
        <View style={styles.captions}>
          <Text variant="caption" color="secondary">
            {t('portfolio.hero.caption', 'Total value')}
          </Text>
          {(status === 'stale' || status === 'partial') && (
            <Text variant="caption" color="warning">
              {status === 'stale'
                ? t('portfolio.hero.stale', 'Showing saved balances')
                : t('portfolio.partial', 'Not complete')}
            </Text>
          )}
        </View>
        <AmountText
          color={isKnown ? 'primary' : 'tertiary'}
          fontWeight={isKnown ? 'bold' : 'regular'}
          testID="portfolio.value-hero.total"
        >
          {total}
        </AmountText>
        {isKnown && change.delta !== undefined ? (
          <ChangeRow {...change} delta={change.delta} isBalanceHidden={isBalanceHidden} />
        ) : (
          // Another period has no change at first. Its line stays free, or the pills would move under the finger.
          chart && <Text variant="bodySmall">{NO_BREAK_SPACE}</Text>
        )}
      </View>
      {chart && <PortfolioPnlChart chart={chart} isBalanceHidden={isBalanceHidden} />}
    </View>
  );
}

const NO_BREAK_SPACE = '\u00a0';

function ChangeRow({
  delta,
  deltaPercent,
  deltaLabel,
  isBalanceHidden,
}: Pick<PortfolioValueHeroProps, 'deltaPercent' | 'deltaLabel' | 'isBalanceHidden'> & { delta: number }) {
  const { theme } = useUnistyles();
  const color = getSignedColor(theme, delta);
  const percent = formatSignedPercent(deltaPercent)?.replace(/^[+−]/, '');
  const change = formatSignedUsd(delta) + (percent ? ` (${percent})` : '');
  return (
    <View style={styles.change} testID="portfolio.value-hero.delta">
      {Math.abs(delta) >= 0.005 && (
        <NativeIcon name={delta > 0 ? 'trending-up' : 'trending-down'} size={16} color={color} />
      )}
      <Text variant="bodySmall" fontWeight="semiBold" style={[styles.figures, { color }]}>
        {isBalanceHidden ? HIDDEN : change}
      </Text>
      <Text variant="bodySmall" color="secondary">
        {deltaLabel}
      </Text>
    </View>
  );
}

interface StickyPortfolioSummaryProps {
  /** Missing while it is not known. */
  totalValue?: number;
  deltaPercent?: number;
  isBalanceHidden: boolean;
}

/** The hero in one line, for the tabs once it has scrolled away. */
export function StickyPortfolioSummary({
  totalValue,
  deltaPercent,
  isBalanceHidden,
}: StickyPortfolioSummaryProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const percent = isBalanceHidden ? undefined : formatSignedPercent(deltaPercent);
  return (
    <View style={styles.summary} testID="portfolio.summary">
      <Text variant="bodySmall" color="secondary">
        {t('portfolio.title', 'Portfolio')}
      </Text>
      <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={1} style={styles.figures}>
        {totalValue !== undefined && isBalanceHidden ? HIDDEN : formatUsd(totalValue)}
      </Text>
      {percent && (
        <Text
          variant="bodySmall"
          fontWeight="semiBold"
          style={[styles.figures, { color: getSignedColor(theme, deltaPercent) }]}
        >
          {percent}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create(({ spacing, layout }) => ({
  hero: { gap: spacing.md, paddingHorizontal: layout.pageGutter },
  captions: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.sm },
  change: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.xs },
  figures: { ...tabularFigures },
  summary: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
}));
