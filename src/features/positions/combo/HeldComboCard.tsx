import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MarketArtwork } from '@/ui/display/MarketArtwork';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { PositionActions } from '../actions/positionActions';
import { getOutcomeBadgeTone, HistoryBadge } from '../history/HistoryBadge';
import { getComboStatus } from '../rows/listRow';
import { PnlText } from '../rows/PnlText';
import { getShownFigures, type ShownFigures } from '../rows/shownFigures';
import { getComboLegProgress } from '../scoreboard/positionGroups';
import { ComboHoldings } from './ComboHoldings';
import { ComboPicks } from './ComboPicks';
import { ComboPositionActions } from './ComboPositionActions';
import { ComboProgress } from './ComboProgress';

interface HeldComboCardProps {
  position: PredictionPosition;
  actions: PositionActions;
  onPress?: () => void;
  onLegPress?: (leg: ComboPositionLeg) => void;
  hideActions?: boolean;
}

/** A combo in full: its picks with how each stands, and what it cost and can pay. */
export function HeldComboCard({
  position,
  actions,
  onPress,
  onLegPress,
  hideActions = false,
}: HeldComboCardProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const hidden = usePortfolioStore(selectIsBalanceHidden);
  const shown = getShownFigures(actions, hidden);
  const progress = getComboLegProgress(position);
  const { comboLegs: legs = [] } = position;
  return (
    <Pressable onPress={onPress}>
      <ComboHeader position={position} shown={shown} />
      <View style={styles.rule}>
        <NativeIcon name="layers-outline" size={16} color={colors.secondaryText} />
        <Text variant="caption" color="secondary" style={styles.grow}>
          {t('prediction.positionRow.comboRule', 'Every pick must win for the Combo to pay out.')}
        </Text>
      </View>
      {progress.total > 0 && <ComboProgress progress={progress} />}
      {legs.length > 0 && <ComboPicks legs={legs} total={progress.total} onLegPress={onLegPress} />}
      <ComboHoldings position={position} shown={shown} hidden={hidden} />
      {!hideActions && <ComboPositionActions position={position} />}
    </Pressable>
  );
}

/** Without a handler it is a plain card. What stands in it stays within reach of screen readers. */
function Pressable({ onPress, children }: { onPress?: () => void; children: ReactNode }) {
  const props = { style: styles.card, testID: 'prediction.position', children };
  if (!onPress) return <View {...props} />;
  return <MotionPressable feedback="card" accessible={false} onPress={onPress} {...props} />;
}

function ComboHeader({ position, shown }: { position: PredictionPosition; shown: ShownFigures }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { question, icon, outcomeLabel, lockedShares } = position;
  return (
    <View style={styles.header}>
      <View style={styles.titleRow}>
        <MarketArtwork url={icon} size={44} />
        <Text
          variant="body"
          color="primary"
          fontWeight="semiBold"
          accessibilityRole="header"
          style={styles.grow}
        >
          {question}
        </Text>
      </View>
      <View style={styles.standing}>
        <View style={styles.badges}>
          <HistoryBadge label={sayOutcome(outcomeLabel, t)} tone={getOutcomeBadgeTone(outcomeLabel)} />
          <Text variant="caption" color="secondary">
            {getComboStatus(position, t)}
          </Text>
          {lockedShares ? (
            <HistoryBadge
              label={t('prediction.positionRow.locked', '{{shares}} locked', {
                shares: lockedShares.toFixed(2),
              })}
              tone="warning"
              icon={<NativeIcon name="lock-closed" size={10} color={colors.warning} />}
            />
          ) : null}
        </View>
        <View style={styles.worth}>
          <Text variant="balanceSmall" testID="prediction.position.value">
            {shown.value}
          </Text>
          <PnlText tone={shown.pnlTone} testID="prediction.position.pnl">
            {shown.pnl}
          </PnlText>
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.xl,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.group,
  },
  header: { gap: theme.spacing.md },
  titleRow: { flexDirection: 'row', gap: theme.spacing.md },
  standing: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.sm,
  },
  badges: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.sm },
  worth: { flexDirection: 'row', alignItems: 'baseline', gap: theme.spacing.sm },
  rule: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  grow: { flex: 1 },
}));
