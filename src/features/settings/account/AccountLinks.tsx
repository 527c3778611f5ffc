import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { openScreen } from '@/frame/navigationGuard';
import { openSocialProfile } from '@/frame/routes/socialRoutes';
import { useTranslation } from '@/ui/language';
import { MenuGroup } from '../kit/MenuGroup';
import { MenuRow } from '../kit/MenuRow';

/** From the account to how others see it, and to where it is managed. */
export function AccountLinks({ profileId }: { profileId?: string }) {
  const { t } = useTranslation();
  const hasSeason = useFeatureFlag('seasonXp');
  const links: { id: string; label: string; icon: string; href: string }[] = [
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
    ...(hasSeason
      ? [
          {
            id: 'season',
            label: t('account.season', 'Season and missions'),
            icon: 'star-four-points-outline',
            href: '/airdrop',
          } as const,
        ]
      : []),
    {
      id: 'referrals',
      label: t('account.referrals', 'Invite friends'),
      icon: 'account-multiple-plus-outline',
      href: '/you/creator/referrals',
    },
    { id: 'settings', label: t('account.settings', 'Settings'), icon: 'cog-outline', href: '/settings' },
  ];
  return (
    <MenuGroup>
      {profileId !== undefined && (
        <MenuRow
          label={t('account.profile', 'Public profile')}
          icon="account-circle-outline"
          showDivider
          onPress={() => openSocialProfile(profileId)}
          testID="account.profile"
        />
      )}
      {links.map(({ id, href, ...link }, index) => (
        <MenuRow
          key={id}
          {...link}
          showDivider={index < links.length - 1}
          onPress={() => openScreen(href)}
          testID={`account.${id}`}
        />
      ))}
    </MenuGroup>
  );
}
