import { openScreen } from '@/frame/navigationGuard';
import { haptics } from '@/ui/haptics';
import { supportedLanguages, useTranslation } from '@/ui/language';
import type { SettingsActionRow, SettingsRow, SettingsSection } from '../kit/settingsSections';
import { findCurrentLanguage } from '../language/currentLanguage';
import { explainNoPush } from '../notifications/explainNoPush';
import { HIDDEN_ACTIONS, type SettingsMenuItem, settingsGroups } from '../settingsMenu';
import type { useSettings } from '../useSettings';

/** All that the settings' first page leads to. */
export function useSettingsSections(settings: ReturnType<typeof useSettings>): SettingsSection[] {
  const { t, language } = useTranslation();
  const { user, pushAlerts } = settings;

  const link = (page: string, title: string, glyph: string, valueLabel?: string): SettingsActionRow => ({
    kind: 'action',
    key: page,
    title,
    valueLabel,
    icon: { name: glyph, family: 'MaterialCommunityIcons' },
    onPress() {
      haptics.select();
      openScreen(page.startsWith('/') ? page : `/settings/${page}`);
    },
    testID: `settings.${page.replace('/', '')}`,
  });

  function menuRow({ action, label, icon, isSwitch }: SettingsMenuItem): SettingsRow {
    const row = {
      key: action,
      title: label(t),
      icon: { name: icon, family: 'MaterialCommunityIcons' } as const,
      testID: `settings.${action}`,
    };
    const press = () => void settings.handleMenuPress(action);
    if (!isSwitch) {
      const isLeaving = action === 'logout';
      return {
        ...row,
        kind: 'action',
        destructive: isLeaving,
        loading: isLeaving && settings.isSigningOut,
        onPress: press,
      };
    }
    const errors = {
      saved: undefined,
      failed: t('settings.form.saveError', 'Could not save your preference. Try again.'),
      permission_unavailable: explainNoPush(t),
    };
    return {
      ...row,
      value: pushAlerts.value,
      loading: pushAlerts.isSaving,
      error: pushAlerts.outcome ? errors[pushAlerts.outcome] : undefined,
      onValueChange: press,
    };
  }

  const name = user?.userName?.trim();
  const spoken = supportedLanguages.find(({ code }) => code === findCurrentLanguage(language));
  return [
    {
      key: 'account',
      title: t('settings.home.account', 'Account'),
      items: [
        link('username', t('settings.home.username', 'Username'), 'at', name ? `@${name}` : undefined),
        link('avatar', t('settings.home.avatar', 'Profile picture'), 'account-circle-outline'),
        link(
          'connected-accounts',
          t('settings.menu.connectedAccounts', 'Connected accounts'),
          'link-variant',
        ),
        link('wallet-addresses', t('settings.menu.wallets', 'Wallets & addresses'), 'wallet-outline'),
      ],
    },
    {
      key: 'updates',
      title: t('settings.home.updates', 'Stay up to date'),
      items: [
        link(
          'notifications',
          t('settings.notifications.settingsTitle', 'Notification settings'),
          'bell-cog-outline',
        ),
        link('morning-digest', t('settings.digest.title', 'Morning digest'), 'weather-sunset-up'),
        link('/news', t('settings.home.news', 'Daily brief'), 'newspaper-variant-outline'),
      ],
    },
    {
      key: 'app',
      title: t('settings.home.app', 'App'),
      items: [
        link('language', t('settings.home.language', 'Language'), 'translate', spoken?.label),
        menuRow({
          label: () => t('settings.home.help', 'Help & support'),
          icon: 'lifebuoy',
          action: 'help',
          isSwitch: false,
        }),
        // Only builds that hold the menu have the way to it, in English like the menu.
        ...(__DEV__ || process.env.EXPO_PUBLIC_GALLERY === '1'
          ? [link('/developer-menu', 'Developer menu', 'hammer-wrench')]
          : []),
      ],
    },
    ...settingsGroups.map(({ title, items }) => ({
      key: 'general',
      title: title(t),
      items: [
        link('stop-trading', t('settings.home.stopTrading', 'Stop trading'), 'hand-back-right-outline'),
        ...items.filter(({ action }) => !HIDDEN_ACTIONS.has(action)).map(menuRow),
      ],
    })),
  ];
}
