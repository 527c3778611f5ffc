import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MISSING } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { PriceHistoryInterval } from '@/core/predictions/trading/marketData';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { getMoneyline } from '@/core/sports/moneyline';
import { MarketSplitBar } from '@/features/cards/outcomes/MarketSplitBar';
import { useSportsTeamColors } from '@/features/cards/teams/useSportsTeamColors';
import { useMarketTrades } from '@/features/market/activity/useMarketTrades';
import { MultiOutcomePriceChart } from '@/features/market/chart/MultiOutcomePriceChart';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getCompactTeamName } from '../../markets/quickBet';
import { useGameTerminalStore } from '../terminalStore';
import { ChartHeading } from './ChartHeading';
import {
  buildOutcomesFromMarkets,
  type OutcomeProbabilities,
  resolveOutcomeProbabilities,
  type SportsChartOutcome,
} from './outcomes';
import { SportsTradeTickerOverlay } from './SportsTradeTickerOverlay';
import { toSeededTrades } from './tradeTicker';
import { useLiveMidpoints } from './useLiveMidpoints';

interface PriceChartPanelProps {
  game: HubGame;
  /** Charts this market alone; without one, who wins. */
  selectedMarket?: SportsMarket | null;
  /** "1d", "1w", "1m" or "max": where the chart starts. */
  chartInterval: string;
  /**
   * "card" stands on its own. "chart" stands in a block of its host's, without a ground. "trend" does so too, and leaves
   * folding, heading and shares to the host.
   */
  presentation?: 'card' | 'chart' | 'trend';
  /** Hears the chances whenever one has moved. */
  onCurrentProbabilitiesChange?(probabilities: OutcomeProbabilities): void;
}

/** How the odds of a game came to where they are, and what is being traded on them. */
export function PriceChartPanel({
  game,
  selectedMarket,
  chartInterval,
  presentation = 'card',
  onCurrentProbabilitiesChange,
}: PriceChartPanelProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { home, away } = useSportsTeamColors(game);
  const palette = { homeColor: home, awayColor: away, drawColor: colors.tertiaryText };
  const [isShown, setShown] = useState(true);

  const outcomes = buildOutcomesFromMarkets(game, selectedMarket, t, palette);
  const livePrices = useLiveMidpoints(outcomes.map(({ tokenId }) => tokenId));
  const current = outcomes.map((outcome) => ({
    ...outcome,
    probability: livePrices.get(outcome.tokenId) ?? outcome.probability,
  }));
  const tell = useEffectEvent(() =>
    onCurrentProbabilitiesChange?.(resolveOutcomeProbabilities(game, current)),
  );
  const told = [game.gameId, ...current.map(({ id, probability }) => `${id} ${probability}`)].join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: it tells what `told` stands for
  useEffect(() => tell(), [told]);
  if (current.length === 0) return null;

  const isHosted = presentation === 'trend';
  const areKnown = current.every(({ probability }) => probability !== null);
  return (
    <View style={[styles.panel, presentation === 'card' && styles.card]} testID="sports.chart">
      {!isHosted && (
        <ChartHeading
          subtitle={selectedMarket?.question || t('sports.chart.whoWins', 'Who wins')}
          isShown={isShown}
          isFlat={presentation === 'chart'}
          onToggle={() => setShown(!isShown)}
        />
      )}
      <View style={styles.chances}>
        {current.map((outcome) => (
          <Chance key={outcome.id} outcome={outcome} />
        ))}
      </View>
      {!isHosted && areKnown && (
        <MarketSplitBar
          segments={current.map(({ id, probability, color }) => ({
            key: id,
            weight: probability ?? 0,
            color,
          }))}
          testID="sports.chart.split"
        />
      )}
      {(isShown || isHosted) && (
        <Lines {...{ game, selectedMarket, outcomes, livePrices, palette, chartInterval }} />
      )}
    </View>
  );
}

/** An outcome with its colour in the chart. */
function Chance({ outcome: { label: name, probability, color } }: { outcome: SportsChartOutcome }) {
  const { t } = useTranslation();
  const label = sayOutcome(name, t);
  const percent = probability === null ? MISSING : Math.round(probability * 100);
  return (
    <View
      accessible
      accessibilityRole="text"
      aria-label={t('sports.chart.spokenChance', '{{label}} {{percent}} percent', { label, percent })}
      style={styles.chance}
      testID="sports.chart.chance"
    >
      <View style={styles.name}>
        <View style={[styles.dot, { backgroundColor: color }]} />
        <Text variant="caption" color="secondary" numberOfLines={1} style={styles.label}>
          {getCompactTeamName(label)}
        </Text>
      </View>
      <Text variant="h3" fontWeight="bold" style={tabularFigures}>
        {probability === null ? MISSING : `${percent}%`}
      </Text>
    </View>
  );
}

interface LinesProps extends Pick<PriceChartPanelProps, 'game' | 'selectedMarket' | 'chartInterval'> {
  outcomes: readonly SportsChartOutcome[];
  livePrices: ReadonlyMap<string, number>;
  palette: Parameters<typeof buildOutcomesFromMarkets>[3];
}

const INTERVALS: readonly PriceHistoryInterval[] = ['1d', '1w', '1m', 'max'];

/** The lines, and the trades over them. */
function Lines({ game, selectedMarket, outcomes, livePrices, palette, chartInterval }: LinesProps) {
  const [interval, choose] = useState(INTERVALS.find((known) => known === chartInterval) ?? '1d');
  const market = selectedMarket ?? getMoneyline(game)[0];
  // What happens from now on comes from the live feed.
  const { trades } = useMarketTrades({ conditionId: market?.conditionId, limit: 20, pollingInterval: 0 });
  // A line ends at what the outcome costs now.
  const lines = outcomes.flatMap(({ probability, ...outcome }) =>
    probability === null ? [] : { ...outcome, probability },
  );
  const tokenIdsKey = outcomes.map(({ tokenId }) => tokenId).join(',');
  const tradeColors = {
    tradeColorByAssetId: new Map(outcomes.map(({ tokenId, color }) => [tokenId, color])),
    game,
    palette,
  };
  return (
    <View>
      <MultiOutcomePriceChart
        outcomes={lines}
        maxChartedOutcomes={lines.length}
        livePrices={livePrices}
        presentation="open"
        showLegend={false}
        timeAxis="relative"
        minSpan={0.1}
        interval={interval}
        onIntervalChange={(chosen) => {
          choose(chosen);
          // The next chart starts with it.
          useGameTerminalStore.getState().setChartInterval(chosen);
        }}
        testID="sports.chart.lines"
      />
      <View style={styles.trades}>
        <SportsTradeTickerOverlay
          {...tradeColors}
          tickerKey={`${game.gameId}:${tokenIdsKey}`}
          seededTrades={toSeededTrades(trades, tradeColors)}
          tradeTokenIdsKey={tokenIdsKey}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: { gap: theme.spacing.md },
  card: {
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    borderWidth: 1,
    borderColor: theme.colors.border,
    backgroundColor: theme.colors.surface1,
  },
  chances: { flexDirection: 'row', gap: theme.spacing.sm },
  chance: { flex: 1, minWidth: 0, gap: 2 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  label: { flexShrink: 1 },
  trades: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: 150,
    overflow: 'hidden',
    pointerEvents: 'none',
  },
}));
