import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getPolymarketTraderDisplayName } from '@/core/social/names';
import { XIdentityBadge } from '@/features/people/XIdentityBadge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import type { OfficialLeaderboardEntry } from '../../insights/traderRecords';
import { BoardAmount, formatBoardUsd } from '../list/BoardAmount';
import type { BoardOrder } from '../list/boardChoices';
import { RankedPerson } from '../list/RankedPerson';

interface OfficialPolymarketLeaderboardRowProps {
  entry: OfficialLeaderboardEntry;
  orderBy: BoardOrder;
  onOpen: (entry: OfficialLeaderboardEntry) => void;
  /** Missing on the viewer's own row. */
  follow?: { isFollowing: boolean; isDisabled: boolean; onPress: () => void };
}

/** One trader of Polymarket's own board. */
export function OfficialPolymarketLeaderboardRow({
  entry,
  orderBy,
  onOpen,
  follow,
}: OfficialPolymarketLeaderboardRowProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isStacked = useHasLargeText();
  const { rank, profileImage, xUsername, nuvraProfileId } = entry;
  const name = getPolymarketTraderDisplayName(entry);
  const amount = orderBy === 'PNL' ? entry.pnl : entry.vol;
  return (
    <View style={[styles.row, isStacked && styles.stacked]} testID="social.leaderboard.official.row">
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityLabel={t('social.boards.rankedTrader', 'Number {{rank}}: {{name}}, {{amount}}', {
          rank,
          name,
          amount: formatBoardUsd(amount),
        })}
        onPress={() => onOpen(entry)}
        testID="social.leaderboard.official.open"
        style={[styles.area, !isStacked && styles.fills]}
      >
        <RankedPerson
          rank={rank}
          name={name}
          imageUrl={profileImage}
          badge={xUsername ? <XIdentityBadge username={xUsername} showHandle={false} /> : null}
          caption={
            nuvraProfileId
              ? t('social.official.nuvraProfile', 'Nuvra profile')
              : t('social.official.publicWallet', 'Public wallet')
          }
        >
          <BoardAmount amount={amount} />
        </RankedPerson>
      </MotionPressable>
      {follow && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={
            follow.isFollowing
              ? t('social.follow.unfollowName', 'Unfollow {{name}}', { name })
              : t('social.follow.followName', 'Follow {{name}}', { name })
          }
          disabled={follow.isDisabled}
          onPress={follow.onPress}
          testID="social.leaderboard.official.follow"
          style={[styles.follow, isStacked && styles.below]}
        >
          <NativeIcon
            name={follow.isFollowing ? 'checkmark-circle' : 'person-add-outline'}
            sf={follow.isFollowing ? 'checkmark.circle.fill' : 'person.badge.plus'}
            size={20}
            color={follow.isFollowing ? colors.primary : colors.secondaryText}
          />
        </MotionPressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.border,
  },
  stacked: { flexDirection: 'column', alignItems: 'stretch' },
  area: { minHeight: 64, flexDirection: 'row', alignItems: 'center', paddingVertical: theme.spacing.sm },
  fills: { flex: 1, minWidth: 0 },
  follow: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'flex-end',
    justifyContent: 'center',
  },
  below: { alignSelf: 'flex-end' },
}));
