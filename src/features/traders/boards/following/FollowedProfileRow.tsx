import type { SocialProfile } from '@/core/social/records/postRecords';
import { openSocialProfile } from '@/frame/routes/socialRoutes';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { FollowedRow } from './FollowedRow';

interface FollowedProfileRowProps {
  profile: SocialProfile;
  isUnfollowDisabled: boolean;
  onUnfollow: () => void;
}

/** Somebody who uses the app. */
export function FollowedProfileRow({ profile, ...follow }: FollowedProfileRowProps) {
  const { t } = useTranslation();
  const { displayName, username, avatarUrl, linkedAccounts } = profile;
  const name = displayName || username;
  return (
    <FollowedRow
      {...follow}
      name={name}
      imageUrl={avatarUrl}
      xUsername={linkedAccounts.x}
      caption={
        <Text variant="caption" color="secondary" numberOfLines={1}>
          {t('social.following.profileLine', '@{{username}} · Nuvra profile', { username })}
        </Text>
      }
      openLabel={t('social.following.openProfile', "Open {{name}}'s Nuvra profile", { name })}
      onOpen={() => openSocialProfile(profile.id)}
      testID="social.leaderboard.following.nuvra-row"
    />
  );
}
