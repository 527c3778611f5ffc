import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getDockVenueLabel } from '@/features/dock/account/accountLabels';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar } from '@/ui/display/Avatar';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useHasLargeTextForRows } from '@/ui/layout/largeText';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { ScoreboardListHeaderValue, ScoreboardProfile } from './headerRecords';

type ScoreboardTopBarProps = Pick<
  ScoreboardListHeaderValue,
  'profile' | 'accountLabel' | 'onAccountPress' | 'isBalanceHidden' | 'onToggleBalance'
> &
  Partial<Pick<ScoreboardListHeaderValue, 'accountNeedsAttention'>>;

const withHaptic = (press?: () => void) => () => {
  haptics.select();
  press?.();
};

/** Whose portfolio it is, which accounts it shows, and whether it shows amounts. */
export function ScoreboardTopBar({
  profile,
  accountLabel,
  accountNeedsAttention = false,
  onAccountPress,
  isBalanceHidden,
  onToggleBalance,
}: ScoreboardTopBarProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  // Two linked accounts differ in their number only, which a narrow phone would cut off.
  const isNumbered = /\d$/.test(accountLabel);
  const hasLargeText = useHasLargeTextForRows();
  return (
    <View style={[styles.bar, hasLargeText && styles.wrapping]} testID="portfolio.header">
      {profile && <ProfileButton profile={profile} />}
      <Text variant="heading" accessibilityRole="header" numberOfLines={1} style={styles.title}>
        {t('portfolio.title', 'Portfolio')}
      </Text>
      <View style={[styles.controls, hasLargeText && styles.ownLine]}>
        <MotionPressable
          feedback="compact"
          accessibilityRole="button"
          accessibilityLabel={t('portfolio.header.showing', 'Showing {{account}}', { account: accountLabel })}
          accessibilityHint={t('portfolio.header.showingHint', 'Choose which accounts this portfolio shows')}
          disabled={!onAccountPress}
          hitSlop={{ top: 6, bottom: 6 }}
          onPress={withHaptic(onAccountPress)}
          style={styles.account}
          testID="portfolio.account-filter"
        >
          {accountNeedsAttention && <NativeIcon name="alert-circle" size={14} color={colors.warning} />}
          <Text
            variant="caption"
            color="primary"
            fontWeight="semiBold"
            numberOfLines={1}
            style={styles.accountLabel}
          >
            {isNumbered ? getDockVenueLabel(accountLabel) : accountLabel}
          </Text>
          <NativeIcon name="chevron-down" size={14} color={colors.secondaryText} />
        </MotionPressable>
        <MotionPressable
          feedback="compact"
          accessibilityRole="button"
          accessibilityLabel={
            isBalanceHidden
              ? t('portfolio.header.show', 'Show balances')
              : t('portfolio.header.hide', 'Hide balances')
          }
          hitSlop={4}
          onPress={withHaptic(onToggleBalance)}
          style={styles.visibility}
          testID="portfolio.header.balance-visibility"
        >
          <NativeIcon
            name={isBalanceHidden ? 'eye-off-outline' : 'eye-outline'}
            size={20}
            color={colors.secondaryText}
          />
        </MotionPressable>
      </View>
    </View>
  );
}

function ProfileButton({ profile }: { profile: ScoreboardProfile }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { displayName, avatarUri, onAvatarPress } = profile;
  return (
    <MotionPressable
      feedback="compact"
      accessibilityRole="button"
      accessibilityLabel={t('portfolio.header.profile', 'Open your profile')}
      hitSlop={8}
      onPress={withHaptic(onAvatarPress)}
      testID="portfolio.header.avatar"
    >
      <Avatar
        source={avatarUri ? { uri: avatarUri } : undefined}
        initials={displayName.slice(0, 2).toUpperCase()}
        size={32}
        backgroundColor={colors.primarySoft}
        textColor={colors.typography}
      />
    </MotionPressable>
  );
}

const VISIBILITY_SIZE = 40;

const styles = StyleSheet.create(({ spacing, radius, layout, semanticColors: { surface } }) => ({
  bar: {
    minHeight: layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: layout.pageGutter,
  },
  wrapping: { flexWrap: 'wrap' },
  title: { flexGrow: 1, flexShrink: 0 },
  controls: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  ownLine: { flexGrow: 1, justifyContent: 'space-between' },
  account: {
    flexShrink: 1,
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.md,
    borderRadius: radius.full,
    backgroundColor: surface.interactive,
  },
  accountLabel: { flexShrink: 1 },
  visibility: {
    width: VISIBILITY_SIZE,
    height: VISIBILITY_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    // The icon, not its room, ends at the gutter.
    marginRight: -(VISIBILITY_SIZE - 20) / 2,
  },
}));
