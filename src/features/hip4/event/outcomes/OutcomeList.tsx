import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { getOutcomeChartPalette, resolveOutcomeChartColor } from '@/features/market/chart/outcomeSeries';
import { SectionHeader } from '@/ui/display/SectionHeader';
import { useTranslation } from '@/ui/language';
import { getOutcomeLabel } from '../eventTexts';
import { useYesPrices } from '../livePrices';
import { listOutcomes } from '../pageLayout';
import { describeOutcomeResult, getSettledPrices } from '../settlement';
import { OutcomeCard, type OutcomeCardOutcome } from './OutcomeCard';

interface OutcomeListProps {
  event: Hip4Event;
  chosenId: number | null;
  /** Every outcome is decided or out of time. */
  isOver: boolean;
  onSelect(outcomeId: number): void;
  onOrderBookPress(outcomeId: number): void;
}

/** Every outcome of a question with its chance, the likeliest first. */
export function OutcomeList({ event, chosenId, isOver, onSelect, onOrderBookPress }: OutcomeListProps) {
  const { t } = useTranslation();
  const palette = getOutcomeChartPalette(useUnistyles().theme.colors);
  const { markets, settledOutcomeIds } = event;
  const listed = listOutcomes(event);
  const livePrices = useYesPrices(listed);
  const prices = listed.map(
    (market, index) => getSettledPrices(market)?.yes ?? livePrices[index] ?? Number.NaN,
  );
  const highest = Math.max(...prices.filter(Number.isFinite));
  const likeliest = prices.indexOf(highest);
  return (
    <View style={styles.list}>
      <SectionHeader
        title={t('hip4.outcomes.count', {
          count: markets.length,
          defaultValue_one: '{{count}} outcome',
          defaultValue_other: '{{count}} outcomes',
        })}
        trailing={isOver ? undefined : t('hip4.outcomes.hint', 'Tap one to trade it')}
        testID="hip4.outcomes"
      />
      {listed.map((market, index) => {
        const { outcomeId } = market;
        const isSettled = settledOutcomeIds.includes(outcomeId);
        return (
          <OutcomeCard
            key={outcomeId}
            outcome={toCardOutcome(event, market, prices[index] ?? Number.NaN, {
              color: resolveOutcomeChartColor({}, markets.indexOf(market), palette),
            })}
            isWinning={index === likeliest}
            isSelected={outcomeId === chosenId}
            result={isSettled ? describeOutcomeResult(market) : undefined}
            onSelect={() => onSelect(outcomeId)}
            onOrderBookPress={() => onOrderBookPress(outcomeId)}
          />
        );
      })}
    </View>
  );
}

/** An outcome as cards and the dock show it. */
export const toCardOutcome = (
  event: Hip4Event,
  { outcomeId, name }: Hip4OutcomeMarket,
  probability: number,
  look: Pick<OutcomeCardOutcome, 'color'> = {},
): OutcomeCardOutcome => ({
  ...look,
  id: String(outcomeId),
  label: getOutcomeLabel(event, name),
  probability,
  price: probability > 0 ? 1 / probability : 0,
});

const styles = StyleSheet.create((theme) => ({ list: { gap: theme.spacing.sm } }));
