import { useUnistyles } from 'react-native-unistyles';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { MultiOutcomePriceChart } from '../../chart/MultiOutcomePriceChart';
import { findYesAndNo } from '../../model/eventReading';

export const MARKET_CHART_INTERVALS = ['1d', '1w', '1m', 'max'] as const;

interface MarketChanceChartProps {
  outcomes: readonly ParsedOutcome[];
  /** Each line carries its name. */
  labelled: boolean;
}

/** How every outcome's chance came to where it is. */
export function MarketChanceChart({ outcomes, labelled }: MarketChanceChartProps) {
  const { up, down } = useUnistyles().theme.colors;
  const sides = findYesAndNo(outcomes);
  const colored = sides
    ? [
        { ...sides.yes, color: up },
        { ...sides.no, color: down },
      ]
    : outcomes;
  const lines = colored.map((outcome) => ({ ...outcome, id: outcome.id ?? outcome.label }));
  return (
    <MultiOutcomePriceChart
      outcomes={lines}
      maxChartedOutcomes={Math.max(1, lines.length)}
      livePrices={new Map(lines.map(({ tokenId, id, probability }) => [tokenId || id, probability]))}
      presentation="open"
      showLegend={false}
      seriesLabels={labelled ? 'direct' : 'legend'}
      timeAxis="relative"
      intervalOptions={MARKET_CHART_INTERVALS}
      minSpan={0.1}
      testID="prediction.detail.chart"
    />
  );
}
