import { router } from 'expo-router';
import { View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getSocialProfileName } from '@/core/social/names';
import type { SocialProfile } from '@/core/social/records/postRecords';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { closeSocialProfileRoute } from './closeSocialProfileRoute';
import { ProfileAvatar } from './ProfileAvatar';
import { ProfileMenu } from './ProfileMenu';
import { shareProfile } from './profileActions';

export const PROFILE_BAR_HEIGHT = 56;

interface ProfileTopBarProps {
  /** Missing until it is loaded. */
  profile?: SocialProfile;
  safeAreaTop: number;
  /** From 0, over the page's head, to 1, where the bar names the person itself. */
  collapse: SharedValue<number>;
}

/** Lies over the page: the way back, and what can be done with the profile. */
export function ProfileTopBar({ profile, safeAreaTop, collapse }: ProfileTopBarProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  // The ground is there before the name passes under it, and the bar's own name only after that.
  const ground = useAnimatedStyle(() => ({ opacity: Math.min(1, 4 * collapse.get()) }));
  const name = useAnimatedStyle(() => ({ opacity: Math.max(0, 3 * collapse.get() - 2) }));
  return (
    <View style={[styles.bar, { paddingTop: safeAreaTop, height: safeAreaTop + PROFILE_BAR_HEIGHT }]}>
      <Animated.View style={[styles.ground, ground]} />
      <GlassIconButton
        icon="chevron-back"
        sf="chevron.left"
        size={38}
        iconColor={colors.typography}
        accessibilityLabel={t('common.back', 'Back')}
        onPress={() => runGuarded(DOUBLE_TAP_MS, () => closeSocialProfileRoute(router))}
        testID="social.profile.back"
      />
      {/* The head of the page says it too. */}
      <Animated.View aria-hidden importantForAccessibility="no-hide-descendants" style={[styles.who, name]}>
        {profile && (
          <>
            <ProfileAvatar profile={profile} compact />
            <Text variant="body" fontWeight="semiBold" numberOfLines={1} style={styles.name}>
              {getSocialProfileName(profile)}
            </Text>
          </>
        )}
      </Animated.View>
      {profile && (
        <>
          <GlassIconButton
            icon="share-outline"
            sf="square.and.arrow.up"
            size={38}
            iconColor={colors.typography}
            accessibilityLabel={t('social.profile.shareProfile', 'Share profile')}
            onPress={() => shareProfile(profile)}
            testID="social.profile.share"
          />
          <ProfileMenu profile={profile} />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingHorizontal: theme.spacing.lg,
    // What lies under the bar can be touched beside its buttons.
    pointerEvents: 'box-none',
  },
  ground: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    pointerEvents: 'none',
    borderBottomWidth: theme.border.width,
    borderBottomColor: theme.border.color,
    backgroundColor: theme.semanticColors.surface.canvas,
  },
  who: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    pointerEvents: 'none',
  },
  name: { flexShrink: 1 },
}));
