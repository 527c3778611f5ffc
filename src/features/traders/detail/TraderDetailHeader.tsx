import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { XIdentityBadge } from '@/features/people/XIdentityBadge';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar } from '@/ui/display/Avatar';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { GradientAvatar } from '@/ui/people/GradientAvatar';
import { Text } from '@/ui/text/Text';
import type { WalletPerformance } from '../performance/walletPerformance';
import { shortAddress } from './shortAddress';
import { TraderBackButton, traderBarStyles } from './TraderBar';

interface TraderDetailHeaderProps {
  wallet: WalletPerformance;
  profileImageUrl?: string;
  profileDisplayName?: string;
  profileBio?: string;
  xUsername?: string;
  /** The name under which the public record knows the wallet. */
  identityLabel?: string;
  /** "5m ago", or nothing. */
  lastTradeLabel: string;
  isBookmarked: boolean;
  isFollowing: boolean;
  isFollowPending: boolean;
  onBack: () => void;
  onCopyAddress: () => void;
  onToggleBookmark: () => void;
  onToggleFollow: () => void;
  /** There while it is not known whether the viewer follows them. */
  onRetryFollow?: () => void;
}

const AVATAR_SIZE = responsiveSize(56);

export function TraderDetailHeader({
  wallet,
  profileImageUrl,
  profileDisplayName,
  profileBio,
  xUsername,
  identityLabel,
  lastTradeLabel,
  isBookmarked,
  isFollowing,
  isFollowPending,
  onBack,
  onCopyAddress,
  onToggleBookmark,
  onToggleFollow,
  onRetryFollow,
}: TraderDetailHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const address = shortAddress(wallet.walletAddress);
  const name = profileDisplayName || identityLabel || wallet.polymarketUsername || address;
  return (
    <View testID="prediction.trader.header">
      <View style={styles.bar}>
        <TraderBackButton onPress={onBack} />
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={
            isBookmarked
              ? t('prediction.traderDetail.actions.removeBookmark', 'Remove from watchlist')
              : t('prediction.traderDetail.actions.bookmark', 'Save to watchlist')
          }
          accessibilityState={{ selected: isBookmarked }}
          hitSlop={6}
          onPress={onToggleBookmark}
          style={traderBarStyles.button}
          testID="prediction.trader.bookmark"
        >
          <NativeIcon
            name={isBookmarked ? 'bookmark' : 'bookmark-outline'}
            size={responsiveSize(22)}
            color={isBookmarked ? colors.primary : colors.typography}
          />
        </MotionPressable>
      </View>
      <View style={styles.content}>
        <View style={styles.identity}>
          {profileImageUrl ? (
            <Avatar source={{ uri: profileImageUrl }} initials={name.slice(0, 1)} size={AVATAR_SIZE} />
          ) : (
            <GradientAvatar token={wallet.walletAddress.toLowerCase()} size={AVATAR_SIZE} />
          )}
          <View style={styles.texts}>
            <Text variant="h2" fontWeight="bold" accessibilityRole="header" numberOfLines={2}>
              {name}
            </Text>
            <MotionPressable
              feedback="row"
              accessibilityRole="button"
              accessibilityLabel={t(
                'prediction.traderDetail.actions.copyAddress',
                'Copy address {{address}}',
                {
                  address,
                },
              )}
              hitSlop={{ top: 8, bottom: 8 }}
              onPress={onCopyAddress}
              style={styles.address}
              testID="prediction.trader.copy"
            >
              <Text variant="small" color="secondary" numberOfLines={1} style={styles.shrinks}>
                {address}
              </Text>
              <NativeIcon name="copy-outline" size={14} color={colors.secondaryText} />
            </MotionPressable>
            {lastTradeLabel !== '' && (
              <Text variant="small" color="secondary">
                {t('prediction.traderDetail.lastTrade', 'Last trade {{time}}', { time: lastTradeLabel })}
              </Text>
            )}
          </View>
        </View>
        {profileBio ? <Text variant="bodySmall">{profileBio}</Text> : null}
        <XIdentityBadge username={xUsername} interactive />
        <Button
          variant={isFollowing ? 'secondary' : 'primary'}
          size="small"
          loading={isFollowPending}
          disabled={onRetryFollow !== undefined}
          accessibilityLabel={
            isFollowing
              ? t('social.follow.unfollowName', 'Unfollow {{name}}', { name })
              : t('social.follow.followName', 'Follow {{name}}', { name })
          }
          onPress={onToggleFollow}
          testID="prediction.trader.follow"
        >
          {isFollowing ? t('social.follow.following', 'Following') : t('social.follow.follow', 'Follow')}
        </Button>
        {onRetryFollow && (
          <RetryNotice
            message={t('social.official.followsFailed', 'We couldn’t check whom you follow.')}
            onRetry={onRetryFollow}
            testID="prediction.trader.follow.failed"
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.sm,
  },
  content: {
    gap: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.md,
  },
  identity: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  address: { alignSelf: 'flex-start', flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  shrinks: { flexShrink: 1 },
}));
