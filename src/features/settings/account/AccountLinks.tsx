import { type Href, router } from 'expo-router';
import { useTranslation } from '@/ui/language';
import { MenuGroup } from '../kit/MenuGroup';
import { MenuRow } from '../kit/MenuRow';

/** From the account to where it is managed. */
export function AccountLinks() {
  const { t } = useTranslation();
  const links: { id: string; label: string; icon: string; href: Href }[] = [
    {
      id: 'username',
      label: t('account.editName', 'Name and photo'),
      icon: 'account-edit-outline',
      href: '/settings/username',
    },
    {
      id: 'notifications',
      label: t('account.notifications', 'Notifications'),
      icon: 'bell-outline',
      href: '/settings/notifications',
    },
    { id: 'settings', label: t('account.settings', 'Settings'), icon: 'cog-outline', href: '/settings' },
  ];
  return (
    <MenuGroup>
      {links.map(({ id, href, ...link }, index) => (
        <MenuRow
          key={id}
          {...link}
          showDivider={index < links.length - 1}
          onPress={() => router.push(href)}
          testID={`account.${id}`}
        />
      ))}
    </MenuGroup>
  );
}
