import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAppSwipeMenu } from '@/frame/menus/swipeMenu';
import { openScreen } from '@/frame/navigationGuard';
import { NuvraMark } from '@/ui/brand/NuvraMark';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { Text } from '@/ui/text/Text';
import { SwipeMenuAccountRow, type SwipeMenuAction, SwipeMenuActionRow } from './SwipeMenuRows';

/** What the side menu holds. */
export function RootDrawerContent() {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const { top, bottom } = useAppSafeAreaInsets();
  const { navigateFromMenu } = useAppSwipeMenu();
  const rows: (SwipeMenuAction & { href: string })[] = [
    {
      id: 'account',
      label: t('tabs.account', 'Account'),
      icon: { name: 'person-circle-outline', sf: 'person.crop.circle' },
      href: '/account',
    },
    {
      id: 'wallets',
      label: t('settings.menu.wallets', 'Wallets & addresses'),
      icon: { name: 'wallet-outline', sf: 'wallet.bifold' },
      href: '/settings/wallet-addresses',
    },
    {
      id: 'connected-accounts',
      label: t('settings.menu.connectedAccounts', 'Connected accounts'),
      icon: { name: 'link-outline', sf: 'link' },
      href: '/settings/connected-accounts',
    },
    {
      id: 'notifications',
      label: t('settings.menu.notifications', 'Notifications'),
      icon: { name: 'notifications-outline', sf: 'bell' },
      href: '/settings/notifications',
    },
    {
      id: 'settings',
      label: t('settings.home.title', 'Settings'),
      icon: { name: 'settings-outline', sf: 'gearshape' },
      href: '/settings',
    },
  ];
  const open = (href: string) => {
    haptics.select();
    navigateFromMenu(() => openScreen(href));
  };
  return (
    <ScrollView contentContainerStyle={{ flexGrow: 1, paddingTop: top, paddingBottom: bottom }}>
      <SwipeMenuAccountRow />
      <View style={styles.rule} />
      {rows.map((row) => (
        <SwipeMenuActionRow key={row.id} action={row} onPress={() => open(row.href)} />
      ))}
      <View aria-hidden style={styles.brand}>
        <NuvraMark size={sizes.iconSm} color={colors.tertiaryText} />
        <Text variant="caption" color="tertiary" fontWeight="semiBold">
          Nuvra
        </Text>
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  rule: {
    height: theme.border.width,
    marginHorizontal: theme.spacing.xxl,
    marginBottom: theme.spacing.sm,
    backgroundColor: theme.border.color,
  },
  brand: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    marginTop: 'auto',
    padding: theme.spacing.xxl,
  },
}));
