import { router } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import type { SocialNotificationKey } from '@/core/social/records/socialMeRecords';
import { useGamificationPreferencesStore } from '@/features/rewards/dailyCheckIn/silentCheckInStore';
import { useTranslation } from '@/ui/language';
import type { SettingsSection } from '../kit/settingsSections';
import { explainNoPush } from './explainNoPush';
import { usePushAlerts } from './usePushAlerts';
import { useSocialNotificationPreferences } from './useSocialNotificationPreferences';

/** What the notification settings show; nothing while nobody is signed in. */
export function useNotificationSettingsController() {
  const { t } = useTranslation();
  const { user } = useAuth();
  const push = usePushAlerts();
  const social = useSocialNotificationPreferences({ enabled: user !== null });
  const checkIns = useGamificationPreferencesStore();
  if (!user) return null;

  const saveError = t('settings.form.saveError', 'Could not save your preference. Try again.');
  const socialProgress = (key: SocialNotificationKey) => ({
    value: social[key],
    disabled: social.disabled,
    loading: social.savingKey === key,
    error: social.failedKey === key ? saveError : undefined,
  });
  const sections: SettingsSection[] = [
    {
      key: 'digest',
      title: t('settings.notifications.digest.title', 'Morning planning'),
      caption: t('settings.notifications.digest.caption', 'A private summary on your schedule.'),
      testID: 'notification-settings.digest',
      items: [
        {
          key: 'morning-digest',
          kind: 'action',
          title: t('settings.digest.title', 'Morning digest'),
          subtitle: t(
            'settings.notifications.digest.subtitle',
            'Delivery time, quiet hours, and position account',
          ),
          valueLabel: t('settings.notifications.digest.configure', 'Configure'),
          onPress: () => router.push('/settings/morning-digest'),
          testID: 'notification-settings.morning-digest',
        },
      ],
    },
    {
      key: 'general',
      title: t('settings.notifications.groups.general.title', 'Trading and account'),
      caption: t(
        'settings.notifications.groups.general.caption',
        'Order, funding, security, and important account updates.',
      ),
      testID: 'notification-settings.general',
      items: [
        {
          key: 'push-alerts',
          title: t('settings.notifications.title', 'Push alerts'),
          subtitle: t('settings.notifications.subtitle', 'Stay ahead with trade notifications'),
          value: push.value,
          disabled: push.isSaving,
          loading: push.isSaving,
          error:
            push.outcome === 'permission_unavailable'
              ? explainNoPush(t)
              : push.outcome === 'failed'
                ? saveError
                : undefined,
          onValueChange: push.updatePushAlerts,
          testID: 'notification-settings.push-alerts',
        },
      ],
    },
    {
      key: 'social',
      title: t('settings.notifications.groups.social.title', 'Social activity'),
      caption: t(
        'settings.notifications.groups.social.caption',
        'Choose which public activity should reach you.',
      ),
      error: social.loadError
        ? t('settings.form.loadError', 'Could not refresh these preferences. Reopen this page to try again.')
        : undefined,
      onRetry: social.loadAgain,
      testID: 'notification-settings.social',
      items: [
        {
          key: 'following-trades',
          title: t('settings.notifications.followingTrades.title', 'Trades from people I follow'),
          subtitle: t(
            'settings.notifications.followingTrades.subtitle',
            'Notify me when followed traders place public trades.',
          ),
          ...socialProgress('followingTrades'),
          onValueChange: social.setFollowingTrades,
          testID: 'settings.social-following-trades',
        },
        {
          key: 'new-followers',
          title: t('settings.notifications.newFollowers.title', 'New followers'),
          subtitle: t(
            'settings.notifications.newFollowers.subtitle',
            'Notify me when someone follows my profile.',
          ),
          ...socialProgress('newFollowers'),
          onValueChange: social.setNewFollowers,
          testID: 'settings.social-new-followers',
        },
      ],
    },
    {
      key: 'experience',
      title: t('settings.notifications.groups.experience.title', 'Experience'),
      caption: t(
        'settings.notifications.groups.experience.caption',
        'Control notification-like moments inside Nuvra.',
      ),
      testID: 'notification-settings.experience',
      items: [
        {
          key: 'daily-check-in-silent',
          title: t('settings.dailyCheckIn.silentTitle', 'Silent daily check-ins'),
          subtitle: t('settings.dailyCheckIn.silentSubtitle', 'Keep earning daily XP without the popup.'),
          value: checkIns.dailyCheckInSilent,
          disabled: !checkIns.hasHydrated,
          onValueChange: checkIns.setDailyCheckInSilent,
          testID: 'notification-settings.daily-check-in-silent',
        },
      ],
    },
  ];
  return { title: t('settings.notifications.settingsTitle', 'Notification settings'), sections };
}
