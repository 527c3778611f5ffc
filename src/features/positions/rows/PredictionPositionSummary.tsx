import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getPositionPresentation, positionMoney } from '@/core/positions/presentation';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { CountdownChip } from '../chips/CountdownChip';
import { OutcomeChip } from '../chips/OutcomeChip';
import { getWinColor } from '../chips/scoreboardColors';
import { getPositionEndTime, RESOLVING_SOON_WINDOW_MS } from '../scoreboard/positionGroups';
import { getCallEnd, getCallHeadline, getCallState, getCollectThere } from './callTexts';
import { getOwnership } from './listRow';
import { PositionFactRow } from './PositionFactRow';
import { getShownFigures } from './shownFigures';

interface PredictionPositionSummaryProps {
  position: PredictionPosition;
  livePrice: number | null;
  /** What can be done about it. */
  children?: ReactNode;
}

/** Somebody's call on one market: what it pays, what it cost, what it is worth now and when it ends. */
export function PredictionPositionSummary({ position, livePrice, children }: PredictionPositionSummaryProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const hidden = usePortfolioStore(selectIsBalanceHidden);
  const now = usePredictionClock(position.status === 'open');
  const figures = getPositionPresentation(position, livePrice);
  const shown = getShownFigures(
    { displayEvidence: figures, valueDisplay: positionMoney(figures.value) },
    hidden,
  );
  const state = getCallState(position);
  const collectThere = getCollectThere(position, t);
  return (
    <View style={styles.summary}>
      <Surface>
        <View style={styles.call}>
          <View style={styles.chips}>
            <Text variant="caption" color="secondary" fontWeight="semiBold">
              {t('positions.call.title', 'Your call')}
            </Text>
            <OutcomeChip label={position.outcomeLabel} />
            <PendingChip position={position} now={now} isAwaiting={state === 'awaiting'} />
          </View>
          <Text
            variant="title"
            accessibilityRole="header"
            style={[styles.headline, state === 'won' && { color: getWinColor(theme) }]}
            testID="position-sheet.headline"
          >
            {getCallHeadline(position, hidden, t)}
          </Text>
          <Text
            variant="bodySmall"
            color="secondary"
            style={styles.figures}
            testID="position-sheet.ownership"
          >
            {getOwnership(position, t, hidden)}
          </Text>
          {collectThere && (
            <Text variant="bodySmall" testID="position-sheet.collect-there">
              {collectThere}
            </Text>
          )}
        </View>
        <PositionFactRow
          value={shown.value}
          pnl={figures.pnl}
          hidden={hidden}
          {...getCallEnd(position, now, t)}
        />
      </Surface>
      {children}
    </View>
  );
}

/** The time left on the last day, and from the end on that the result is awaited. */
function PendingChip({
  position,
  now,
  isAwaiting,
}: {
  position: PredictionPosition;
  now: number;
  isAwaiting: boolean;
}) {
  const endTime = getPositionEndTime(position);
  if (isAwaiting) return <CountdownChip endTime={0} />;
  const isSoon = endTime !== undefined && endTime - now <= RESOLVING_SOON_WINDOW_MS;
  return position.status === 'open' && isSoon ? <CountdownChip endTime={endTime} /> : null;
}

const styles = StyleSheet.create((theme) => ({
  summary: { gap: theme.spacing.lg },
  // The facts bring a card's space of their own.
  call: { gap: theme.spacing.xs, padding: theme.layout.cardPadding, paddingBottom: 0 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.sm },
  headline: { ...tabularFigures },
  figures: { ...tabularFigures },
}));
