import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isComboEligible } from '@/core/markets/outcomes/comboEligibility';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { isVerdict, useThrottledSportsTokenPrices } from '@/core/sports/live/sportsPrices';
import { ComboSelectionGlyph } from '@/features/cards/outcomes/ComboMarks';
import { useSportsTeamColors } from '@/features/cards/teams/useSportsTeamColors';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { isTradable } from '../../markets/openSportsBetSlip';
import type { SportsSide } from '../../markets/outcomeTokens';
import { formatSportsBuyPrice } from '../sections';
import { useGameTerminalStore } from '../terminalStore';
import { WinnerSplitBar } from './WinnerSplitBar';
import {
  buildWinnerOutcomes,
  formatWinnerPriceChange,
  getWinnerPairs,
  type WinnerOutcome,
} from './winnerOutcomes';

interface GameWinnerMarketsProps {
  game: HubGame;
  selectedMarketId?: string | null;
  selectedSide: SportsSide;
  onSelectMarket(market: SportsMarket, side: SportsSide): void;
  /** The odds over time, folded away until somebody asks for them. */
  chart?: ReactNode;
}

/** Who wins: each result with its price, and how the market divides the win among them. */
export function GameWinnerMarkets({
  game,
  selectedMarketId,
  selectedSide,
  onSelectMarket,
  chart,
}: GameWinnerMarketsProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { home, away } = useSportsTeamColors(game);
  const prices = useThrottledSportsTokenPrices(getWinnerPairs(game).map(({ tokenId }) => tokenId));
  const outcomeColors = { home, away, draw: colors.tertiaryText, other: colors.secondaryText };
  const outcomes = buildWinnerOutcomes(game, prices, outcomeColors, t);
  if (outcomes.length === 0) return null;
  // While nobody sells one of them, the others would divide its share.
  const isSplitKnown = outcomes.every(({ price }) => price !== null);
  return (
    <View style={styles.section} testID="sports.game.winner">
      <View style={styles.heading}>
        <Text variant="body" fontWeight="semiBold" accessibilityRole="header" style={styles.grow}>
          {t('sports.gameDay.winnerTitle', 'Who wins?')}
        </Text>
        <Text variant="caption" color="secondary">
          {t('sports.gameDay.winnerPayoff', 'Pays $1 a share')}
        </Text>
      </View>
      {isSplitKnown && <WinnerSplitBar outcomes={outcomes} compact={outcomes.length > 2} />}
      <View style={styles.tiles}>
        {outcomes.map((outcome) => (
          <WinnerTile
            key={outcome.key}
            outcome={outcome}
            isSelected={outcome.market.id === selectedMarketId && outcome.side === selectedSide}
            onPress={() => onSelectMarket(outcome.market, outcome.side)}
          />
        ))}
      </View>
      <Footer
        hasCombos={outcomes.some(({ market }) => isComboEligible(market.comboEligibility))}
        chart={chart}
      />
    </View>
  );
}

function WinnerTile({
  outcome,
  isSelected,
  onPress,
}: {
  outcome: WinnerOutcome;
  isSelected: boolean;
  onPress(): void;
}) {
  const { t } = useTranslation();
  const { label, color, price, available, kind, key } = outcome;
  const move = formatWinnerPriceChange(outcome.change, t);
  const cost = formatSportsBuyPrice(price);
  const isForCombos = isComboEligible(outcome.market.comboEligibility);
  return (
    <MotionPressable
      role="button"
      aria-label={
        isForCombos
          ? t('sports.terminal.spokenComboPrice', '{{label}}, {{value}}, Combo eligible', {
              label,
              value: cost,
            })
          : `${label}, ${cost}`
      }
      accessibilityState={{ selected: isSelected }}
      // A closed market says so when it is pressed, also one whose verdict has only just come.
      disabled={!available && !isVerdict(price) && isTradable(outcome.market)}
      onPress={onPress}
      testID={`sports.winner.${kind === 'other' ? key : kind}`}
      style={[styles.tile, isSelected && styles.selected]}
    >
      <View style={[styles.swatch, { backgroundColor: color }]} />
      <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={2} style={styles.grow}>
        {label}
      </Text>
      {isForCombos && <ComboSelectionGlyph />}
      <View style={styles.figures}>
        <Text variant="body" fontWeight="bold" numberOfLines={1} style={tabularFigures}>
          {cost}
        </Text>
        <Text variant="small" numberOfLines={1} style={[tabularFigures, styles.move(move.tone)]}>
          {move.label}
        </Text>
      </View>
    </MotionPressable>
  );
}

function Footer({ hasCombos, chart }: { hasCombos: boolean; chart: ReactNode }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isExpanded = useGameTerminalStore((state) => state.isChartExpanded);
  const toggleChart = useGameTerminalStore((state) => state.toggleChart);
  if (!hasCombos && !chart) return null;
  return (
    <>
      <View style={styles.heading}>
        {hasCombos && (
          <View style={styles.legend}>
            <ComboSelectionGlyph />
            <Text variant="caption" color="secondary">
              {t('sports.gameDay.comboLegend', 'Can go into a combo')}
            </Text>
          </View>
        )}
        {chart ? (
          <MotionPressable
            feedback="compact"
            role="button"
            accessibilityState={{ expanded: isExpanded }}
            hitSlop={8}
            onPress={toggleChart}
            testID="sports.game.winner.trend"
            style={styles.trend}
          >
            <Text variant="caption" fontWeight="semiBold">
              {t('sports.gameDay.trend', 'Price trend')}
            </Text>
            <NativeIcon
              name={isExpanded ? 'chevron-up' : 'chevron-down'}
              size={14}
              color={colors.secondaryText}
            />
          </MotionPressable>
        ) : null}
      </View>
      {isExpanded && chart}
    </>
  );
}

const styles = StyleSheet.create((theme) => {
  const tones = { up: theme.colors.up, down: theme.colors.down, flat: theme.colors.secondaryText };
  return {
    section: {
      gap: theme.spacing.md,
      padding: theme.layout.cardPadding,
      borderRadius: theme.layout.cardRadius,
      borderCurve: 'continuous',
      backgroundColor: theme.colors.surface1,
    },
    heading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
    grow: { flex: 1, minWidth: 0 },
    tiles: { gap: theme.spacing.sm },
    tile: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: theme.layout.primaryActionHeight,
      gap: theme.spacing.sm,
      paddingVertical: 6,
      paddingHorizontal: theme.spacing.md,
      borderRadius: theme.radius.md,
      borderCurve: 'continuous',
      borderWidth: 2,
      borderColor: 'transparent',
      backgroundColor: theme.colors.surface2,
    },
    selected: { borderColor: theme.colors.primary },
    swatch: { width: 4, height: 24, borderRadius: 2 },
    figures: { alignItems: 'flex-end' },
    move: (tone: keyof typeof tones) => ({ color: tones[tone] }),
    legend: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
    trend: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: theme.spacing.xs,
      marginLeft: 'auto',
      minHeight: theme.sizes.containerSm,
    },
  };
});
