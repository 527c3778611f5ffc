import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatTimeAgo } from '@/core/markets/texts/timeTexts';
import { useMinute } from '@/core/markets/useMinute';
import { openInfoDetailSheet } from '@/frame/sheets/presentSheet';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { formatBoardUsd } from '../list/BoardAmount';
import type { BoardOrder } from '../list/boardChoices';
import type { useNuvraBoard } from './useNuvraBoard';

interface NuvraBoardHeaderProps {
  board: ReturnType<typeof useNuvraBoard>;
  orderBy: BoardOrder;
  /** The name of what the board ranks by. */
  orderLabel: string;
}

/** What the board shows, from when it is, and where the viewer stands. */
export function NuvraBoardHeader({ board, orderBy, orderLabel }: NuvraBoardHeaderProps) {
  const { t } = useTranslation();
  const now = useMinute();
  const { colors } = useUnistyles().theme;
  const { viewer, observedAt, entries } = board;
  return (
    <View style={styles.header}>
      <View style={styles.heading}>
        <View style={styles.texts}>
          <Text variant="h3" fontWeight="bold" accessibilityRole="header">
            {orderBy === 'PNL'
              ? t('social.boards.nuvra.byPnl', 'Most profitable')
              : t('social.boards.nuvra.byVolume', 'Most active')}
          </Text>
          {observedAt && (
            <Text variant="caption" color="secondary">
              {t('social.boards.nuvra.updated', 'Updated {{ago}}', {
                ago: formatTimeAgo(Date.parse(observedAt), now),
              })}
            </Text>
          )}
        </View>
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('social.boards.nuvra.about', 'How this ranking works')}
          onPress={() =>
            void openInfoDetailSheet({
              title: t('social.boards.nuvra.about', 'How this ranking works'),
              description: t(
                'social.boards.nuvra.aboutText',
                'It ranks people on Nuvra by their trades on Polymarket. Profit counts sold and decided positions, and what open ones are worth now. Past results don’t promise future ones.',
              ),
            })
          }
          testID="social.leaderboard.internal.info"
          style={styles.info}
        >
          <NativeIcon
            name="information-circle-outline"
            sf="info.circle"
            size={22}
            color={colors.secondaryText}
          />
        </MotionPressable>
      </View>
      {viewer && entries.length > 0 && (
        <View style={styles.card} testID="social.leaderboard.internal.viewer">
          {viewer.rank === null ? (
            <>
              <Text variant="bodySmall" fontWeight="bold">
                {t('social.boards.nuvra.unranked', 'You’re not ranked yet')}
              </Text>
              <Text variant="caption" color="secondary">
                {t('social.boards.nuvra.unrankedLine', 'Make a prediction to join this ranking.')}
              </Text>
            </>
          ) : (
            <Text variant="bodySmall" fontWeight="bold">
              {t('social.boards.nuvra.ownRank', 'You are #{{rank}} · {{amount}}', {
                rank: viewer.rank,
                amount: formatBoardUsd(orderBy === 'PNL' ? viewer.pnlUsd : viewer.volumeUsd),
              })}
            </Text>
          )}
        </View>
      )}
      {board.isOld && (
        <Text variant="caption" color="secondary" accessibilityLiveRegion="polite" style={styles.notice}>
          {t('social.boards.nuvra.old', 'A new ranking is being prepared. This is the latest one.')}
        </Text>
      )}
      {board.hasFailedToRefresh && (
        <RetryNotice
          message={t('social.boards.notRefreshed', 'This ranking could not be updated.')}
          onRetry={() => void board.refetch()}
        />
      )}
      {entries.length > 0 && (
        <View style={styles.columns}>
          <Text variant="caption" color="secondary">
            {t('social.boards.trader', 'Trader')}
          </Text>
          <Text variant="caption" color="secondary" align="right">
            {orderLabel}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: { gap: theme.spacing.sm },
  heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' },
  texts: { flexShrink: 1 },
  info: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'flex-end',
    justifyContent: 'center',
  },
  card: {
    gap: theme.spacing.xs,
    padding: theme.spacing.lg,
    borderRadius: 14,
    backgroundColor: theme.colors.surface2,
  },
  notice: { paddingVertical: theme.spacing.xs },
  columns: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingVertical: theme.spacing.sm,
    borderBottomWidth: theme.border.width,
    borderBottomColor: theme.border.color,
  },
}));
