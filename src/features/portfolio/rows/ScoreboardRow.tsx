import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { CountdownChip } from '@/features/positions/chips/CountdownChip';
import { OutcomeChip } from '@/features/positions/chips/OutcomeChip';
import { getSignedColor, getWinColor } from '@/features/positions/chips/scoreboardColors';
import { usePositionLivePrice } from '@/features/positions/prices/positionPrices';
import { LARGEST_FONT_SCALE_IN_A_ROW } from '@/features/positions/rows/fontScale';
import { describeLinkedOrders } from '@/features/positions/scoreboard/linkedOrders';
import { getComboLegProgress, type ScoreboardGroup } from '@/features/positions/scoreboard/positionGroups';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { PositionArtwork } from './PositionArtwork';
import { getLegLabel, getScoreboardRow, type ScoreboardRowModel } from './scoreboardRow';
import { WonMark } from './WonMark';

interface ScoreboardRowProps {
  position: PredictionPosition;
  group: ScoreboardGroup['key'];
  /** The open orders for the same outcome. */
  linkedOrders?: readonly PredictionOrder[];
  isBalanceHidden: boolean;
  onPress?: (position: PredictionPosition) => void;
  /** Given only while the winnings can be collected. */
  onCollect?: (position: PredictionPosition) => void;
  /** A sample, which can't be opened. */
  preview?: boolean;
}

/** One call of the person's: what they said, how it stands and what it is worth. */
export function ScoreboardRow({
  position,
  group,
  linkedOrders = [],
  isBalanceHidden,
  onPress,
  onCollect,
  preview = false,
}: ScoreboardRowProps) {
  const { t } = useTranslation();
  // What a decided market pays is in the position. Its last bids are no price any more.
  const livePrice = usePositionLivePrice(position.status === 'resolved' ? null : position.tokenId);
  const model = getScoreboardRow({ position, group, livePrice, isBalanceHidden }, t);
  const isStacked = useAppDimensions().fontScale > LARGEST_FONT_SCALE_IN_A_ROW;
  const content = (
    <>
      <PositionArtwork position={position} />
      <View style={[styles.columns, isStacked && styles.stacked]}>
        <View style={styles.texts}>
          <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={2}>
            {position.question}
          </Text>
          <CallLine position={position} model={model} />
          <OrdersLine orders={linkedOrders} isHidden={isBalanceHidden} />
        </View>
        <Figures model={model} isStacked={isStacked} />
      </View>
    </>
  );
  if (preview) {
    return (
      <View style={[styles.body, styles.preview]} testID="scoreboard.preview">
        {content}
      </View>
    );
  }
  return (
    <View style={styles.row} testID="scoreboard.row">
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityHint={t('portfolio.row.openHint', 'Opens the position')}
        onPress={() => onPress?.(position)}
        style={styles.body}
        testID="scoreboard.row.open"
      >
        {content}
      </MotionPressable>
      {onCollect && (
        <Button
          size="extrasmall"
          elevated={false}
          onPress={() => {
            haptics.select();
            onCollect(position);
          }}
          style={styles.collect}
          testID="scoreboard.row.collect"
        >
          {isBalanceHidden
            ? t('portfolio.row.collect', 'Collect')
            : t('portfolio.row.collectAmount', 'Collect {{amount}}', { amount: model.value })}
        </Button>
      )}
    </View>
  );
}

function CallLine({ position, model }: { position: PredictionPosition; model: ScoreboardRowModel }) {
  const { t } = useTranslation();
  const { state, detail, countsDownTo } = model;
  return (
    <View style={styles.call}>
      {position.isCombo ? <ComboStrip position={position} /> : <OutcomeChip label={position.outcomeLabel} />}
      {state === 'won' && <WonMark label={t('portfolio.row.won', 'Won')} />}
      {countsDownTo !== undefined && <CountdownChip endTime={countsDownTo} />}
      {detail !== '' && (
        <Text variant="caption" color="secondary" style={tabularFigures}>
          {detail}
        </Text>
      )}
    </View>
  );
}

/** A segment for each pick, and what was picked. */
function ComboStrip({ position }: { position: PredictionPosition }) {
  const { segments } = getComboLegProgress(position);
  const labels = (position.comboLegs ?? []).flatMap((leg) => getLegLabel(leg) ?? []);
  return (
    <>
      <View aria-hidden style={styles.strip}>
        {segments.map((result, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its place
          <View key={place} style={[styles.segment, styles[result]]} />
        ))}
      </View>
      <Text variant="caption" color="secondary" numberOfLines={1} style={styles.legs}>
        {labels.map((label) => sayOutcome(label)).join(' · ')}
      </Text>
    </>
  );
}

export function OrdersLine({ orders, isHidden }: { orders: readonly PredictionOrder[]; isHidden: boolean }) {
  const { colors } = useUnistyles().theme;
  const text = describeLinkedOrders(orders, isHidden);
  if (!text) return null;
  return (
    <View style={styles.orders}>
      <NativeIcon name="time-outline" size={12} color={colors.warning} />
      <Text variant="caption" color="secondary" numberOfLines={2} style={styles.legs}>
        {text}
      </Text>
    </View>
  );
}

function Figures({ model, isStacked }: { model: ScoreboardRowModel; isStacked: boolean }) {
  const { theme } = useUnistyles();
  const { value, result, pnl } = model;
  return (
    <View style={isStacked ? styles.figuresBelow : styles.figures}>
      <Text
        variant="bodySmall"
        fontWeight="semiBold"
        numberOfLines={1}
        adjustsFontSizeToFit
        style={tabularFigures}
        testID="scoreboard.row.value"
      >
        {value}
      </Text>
      {result && (
        <Text
          variant="caption"
          fontWeight="semiBold"
          numberOfLines={1}
          adjustsFontSizeToFit
          style={[tabularFigures, { color: getSignedColor(theme, pnl) }]}
          testID="scoreboard.row.result"
        >
          {result}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { gap: theme.spacing.xs, paddingVertical: theme.spacing.sm },
  body: { minHeight: theme.layout.rowMinHeight, flexDirection: 'row', gap: theme.spacing.md },
  preview: {
    padding: theme.spacing.md,
    opacity: 0.55,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.semanticColors.separator.strong,
    borderRadius: theme.layout.cardRadius,
  },
  columns: { flex: 1, minWidth: 0, flexDirection: 'row', gap: theme.spacing.md },
  stacked: { flexDirection: 'column', gap: theme.spacing.xs },
  texts: { flexGrow: 1, flexShrink: 1, minWidth: 0, gap: theme.spacing.xs },
  call: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: theme.spacing.sm,
    rowGap: 2,
  },
  strip: { width: 72, flexDirection: 'row', gap: 3 },
  segment: { flex: 1, height: 4, borderRadius: 2 },
  won: { backgroundColor: getWinColor(theme) },
  lost: { backgroundColor: theme.colors.down },
  open: { backgroundColor: theme.semanticColors.surface.selected },
  legs: { flexShrink: 1 },
  orders: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  figures: { flexShrink: 0, maxWidth: '34%', alignItems: 'flex-end', gap: 2 },
  figuresBelow: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  collect: { alignSelf: 'flex-end' },
}));
