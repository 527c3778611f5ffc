import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { shortWallet } from '@/core/social/names';
import type { OnchainTraderResult, SocialProfileResult } from '@/core/social/records/searchRecords';
import { SocialProfileRow } from '@/features/people/SocialProfileRow';
import { XIdentityBadge } from '@/features/people/XIdentityBadge';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar } from '@/ui/display/Avatar';
import { useTranslation } from '@/ui/language';
import { GradientAvatar } from '@/ui/people/GradientAvatar';
import { Text } from '@/ui/text/Text';
import { getOnchainName } from './onchainName';

interface TraderSearchNuvraRowProps {
  result: SocialProfileResult;
  isFollowPending: boolean;
  onOpen: (result: SocialProfileResult) => void;
  onFollow: (result: SocialProfileResult) => void;
}

/** Somebody who uses the app. */
export function TraderSearchNuvraRow({
  result,
  isFollowPending,
  onOpen,
  onFollow,
}: TraderSearchNuvraRowProps) {
  return (
    <View testID="social.traderSearch.nuvra-row">
      <SocialProfileRow
        showBio
        profile={{ ...result.profile, viewerRelationship: result.viewer }}
        onPress={() => onOpen(result)}
        onFollowPress={result.actions.canFollow ? () => onFollow(result) : undefined}
        isFollowLoading={isFollowPending}
      />
    </View>
  );
}

interface TraderSearchOnchainRowProps {
  result: OnchainTraderResult;
  isFollowPending: boolean;
  onViewRecord: (result: OnchainTraderResult) => void;
  onFollow: (result: OnchainTraderResult) => void;
}

const AVATAR_SIZE = 44;

/** A public wallet of the venue. */
export function TraderSearchOnchainRow({
  result,
  isFollowPending,
  onViewRecord,
  onFollow,
}: TraderSearchOnchainRowProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { walletAddress, profileImage, xUsername, sourceLabel, bio, stale, viewer } = result;
  const name = getOnchainName(result);
  return (
    <View style={styles.row} testID="social.traderSearch.onchain-row">
      <View style={styles.who}>
        {profileImage ? (
          <Avatar source={{ uri: profileImage }} initials={name.slice(0, 1)} size={AVATAR_SIZE} />
        ) : (
          <GradientAvatar token={name} initials={name} size={AVATAR_SIZE} />
        )}
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text variant="body" fontWeight="bold" numberOfLines={1} style={styles.shrinks}>
              {name}
            </Text>
            {xUsername ? <XIdentityBadge username={xUsername} /> : null}
          </View>
          <View style={styles.line}>
            <NativeIcon name="wallet-outline" size={12} color={colors.secondaryText} />
            <Text
              variant="small"
              color="secondary"
              fontWeight="semiBold"
              testID="social.traderSearch.source.polymarket"
            >
              {sourceLabel}
            </Text>
            <Text variant="small" color="secondary">
              {`· ${shortWallet(walletAddress)}`}
            </Text>
          </View>
          {bio ? (
            <Text variant="bodySmall" color="secondary" numberOfLines={2}>
              {bio}
            </Text>
          ) : null}
          {stale && (
            <Text variant="small" color="warning">
              {t('social.search.stale', 'Cached provider identity')}
            </Text>
          )}
        </View>
      </View>
      <View style={styles.actions}>
        <Button
          variant="secondary"
          size="extrasmall"
          onPress={() => onViewRecord(result)}
          testID="social.traderSearch.record"
        >
          {t('social.search.viewRecord', 'View Record')}
        </Button>
        <Button
          variant={viewer.isFollowing ? 'secondary' : 'ghost'}
          size="extrasmall"
          textColor={viewer.isFollowing ? undefined : colors.primary}
          disabled={isFollowPending}
          accessibilityLabel={
            viewer.isFollowing
              ? t('social.search.unfollowWallet', 'Unfollow Polymarket trader {{name}}', { name })
              : t('social.search.followWallet', 'Follow Polymarket trader {{name}}', { name })
          }
          onPress={() => onFollow(result)}
          testID="social.traderSearch.follow-polymarket"
        >
          {viewer.isFollowing
            ? t('social.search.followingWallet', 'Following on Nuvra')
            : t('social.search.followTrader', 'Follow Polymarket trader')}
        </Button>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    gap: theme.spacing.sm,
    paddingVertical: theme.spacing.md,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.border,
  },
  who: { flexDirection: 'row', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.xs },
  shrinks: { flexShrink: 1 },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: theme.spacing.sm,
  },
}));
