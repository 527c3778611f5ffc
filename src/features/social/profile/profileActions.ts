import { getSocialProfileName } from '@/core/social/names';
import type { SocialProfile } from '@/core/social/records/postRecords';
import { shareSocialProfile } from '@/features/share/present/shareCards';
import { openSupport } from '@/frame/routes/openSupport';
import { confirmAction } from '@/platform/alerts';
import type { Translate } from '@/ui/language';

interface ProfileAction {
  id: 'share' | 'report';
  title: string;
  isDestructive?: boolean;
  run: () => void;
}

export function shareProfile(profile: SocialProfile): void {
  const { id, username, avatarUrl, stats, followerCount, followingCount } = profile;
  void shareSocialProfile({
    displayName: getSocialProfileName(profile),
    username,
    avatarUrl,
    publicTrades: stats.publicTrades,
    followers: followerCount,
    following: followingCount,
    tails: stats.tailCount,
    route: { type: 'socialProfile', profileId: id },
    shareId: id,
  });
}

/** What the profile's menu offers. Nobody reports themselves. */
export function getProfileActions(profile: SocialProfile, t: Translate): ProfileAction[] {
  const share: ProfileAction = {
    id: 'share',
    title: t('social.profile.shareProfile', 'Share profile'),
    run: () => shareProfile(profile),
  };
  if (profile.viewerRelationship.isSelf) return [share];
  const report: ProfileAction = {
    id: 'report',
    title: t('social.profile.reportProfile', 'Report profile'),
    isDestructive: true,
    run: () => void askForReport(t),
  };
  return [share, report];
}

/** Nothing is reported from here: support takes reports. */
async function askForReport(t: Translate): Promise<void> {
  const isWanted = await confirmAction({
    title: t('social.profile.reportTitle', 'Report this profile'),
    message: t(
      'social.profile.reportMessage',
      'Our support team looks into profiles. Write to them with this person’s name and what happened.',
    ),
    confirm: t('social.profile.contactSupport', 'Contact support'),
    cancel: t('social.common.cancel', 'Cancel'),
  });
  if (isWanted) openSupport();
}
