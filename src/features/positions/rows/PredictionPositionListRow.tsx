import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MarketArtwork } from '@/ui/display/MarketArtwork';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getWinColor } from '../chips/scoreboardColors';
import { LARGEST_FONT_SCALE_IN_A_ROW } from './fontScale';
import type { PositionListRowAction, PositionListRowModel } from './listRow';
import { PnlText } from './PnlText';

interface PredictionPositionListRowProps {
  model: PositionListRowModel;
  action?: PositionListRowAction;
  /** The rows of a list form one card. */
  isFirst?: boolean;
  isLast?: boolean;
  onPress?: () => void;
}

const ARTWORK = 44;

/** One position in a list: what was bet on, what it is worth, and the one thing to do about it. */
export function PredictionPositionListRow({
  model,
  action,
  isFirst = false,
  isLast = false,
  onPress,
}: PredictionPositionListRowProps) {
  const { t } = useTranslation();
  const isStacked = useAppDimensions().fontScale > LARGEST_FONT_SCALE_IN_A_ROW;
  return (
    <View style={[styles.row, isFirst && styles.first, isLast ? styles.last : styles.divided]}>
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityHint={t('prediction.positionRow.openHint', 'Opens the position')}
        disabled={!onPress}
        onPress={onPress}
        style={styles.body}
        testID="prediction.position"
      >
        <MarketArtwork url={model.imageUrl} size={ARTWORK} />
        <View style={[styles.columns, isStacked && styles.stacked]}>
          <PositionTexts model={model} />
          <PositionWorth model={model} isStacked={isStacked} />
        </View>
      </MotionPressable>
      <View style={styles.footer}>
        <View style={styles.ownership}>
          {model.ownership !== model.outcome && (
            <Text variant="caption" color="secondary" style={styles.figures}>
              {model.ownership}
            </Text>
          )}
          {model.accountLabel && (
            <Text variant="caption" color="tertiary" numberOfLines={1}>
              {model.accountLabel}
            </Text>
          )}
        </View>
        {action && <RowAction {...action} />}
      </View>
    </View>
  );
}

function PositionTexts({ model }: { model: PositionListRowModel }) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { title, opponent, eventLabel, winningOutcome, outcome } = model;
  return (
    <View style={styles.texts}>
      {eventLabel && (
        <Text variant="caption" color="tertiary" numberOfLines={1}>
          {eventLabel}
        </Text>
      )}
      <Text variant="bodySmall" color="primary" fontWeight="semiBold" numberOfLines={2}>
        {opponent
          ? t('prediction.positionRow.versus', '{{title}} vs {{opponent}}', { title, opponent })
          : title}
      </Text>
      <Text
        variant="caption"
        color="primary"
        fontWeight="semiBold"
        numberOfLines={1}
        style={winningOutcome ? { color: getWinColor(theme) } : undefined}
      >
        {winningOutcome ?? outcome}
      </Text>
    </View>
  );
}

function PositionWorth({ model, isStacked }: { model: PositionListRowModel; isStacked: boolean }) {
  const { value, valueTone, result, resultTone } = model;
  return (
    <View style={isStacked ? styles.worthBelow : styles.worth}>
      {valueTone ? (
        <PnlText variant="bodySmall" tone={valueTone} testID="prediction.position.value">
          {value}
        </PnlText>
      ) : (
        <Text
          variant="bodySmall"
          color="primary"
          fontWeight="semiBold"
          numberOfLines={1}
          style={styles.figures}
          testID="prediction.position.value"
        >
          {value}
        </Text>
      )}
      <PnlText tone={resultTone === 'label' ? 'neutral' : resultTone} testID="prediction.position.result">
        {result}
      </PnlText>
    </View>
  );
}

function RowAction({ label, tone, onPress, disabled, testID }: PositionListRowAction) {
  return (
    <MotionPressable
      feedback="compact"
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      testID={testID}
      style={[styles.action, styles[tone]]}
    >
      <Text variant="caption" fontWeight="semiBold" style={styles.actionLabel(tone)}>
        {label}
      </Text>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    gap: 2,
    paddingVertical: theme.spacing.md,
    paddingHorizontal: theme.layout.cardPadding,
    backgroundColor: theme.semanticColors.surface.group,
  },
  first: { borderTopLeftRadius: theme.layout.groupRadius, borderTopRightRadius: theme.layout.groupRadius },
  last: {
    borderBottomLeftRadius: theme.layout.groupRadius,
    borderBottomRightRadius: theme.layout.groupRadius,
  },
  divided: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.semanticColors.separator.subtle,
  },
  body: { flexDirection: 'row', gap: theme.spacing.md },
  columns: { flex: 1, minWidth: 0, flexDirection: 'row', gap: theme.spacing.md },
  stacked: { flexDirection: 'column', gap: theme.spacing.xs },
  texts: { flexGrow: 1, flexShrink: 1, minWidth: 0, gap: 2 },
  worth: { flexShrink: 0, alignItems: 'flex-end', gap: 2 },
  worthBelow: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: theme.spacing.sm,
    paddingLeft: ARTWORK + theme.spacing.md,
  },
  ownership: { flexGrow: 1, flexShrink: 1, flexBasis: 120, minWidth: 120 },
  figures: { ...tabularFigures },
  action: {
    minHeight: 32,
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.full,
  },
  primary: { backgroundColor: theme.semanticColors.accent.action },
  danger: { backgroundColor: theme.colors.dangerSoft },
  actionLabel: (tone: PositionListRowAction['tone']) => ({
    color: tone === 'primary' ? theme.semanticColors.accent.onAction : theme.semanticColors.trade.sell,
  }),
}));
