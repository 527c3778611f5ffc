import { router } from 'expo-router';
import { showErrorToast } from '@/core/toasts';
import { t } from '@/ui/language';
import { openMissionLink } from '../missions/openMissionLink';

/** Opens what the reward screen offers to do next. */
export function openMission(deepLink: string | undefined): void {
  if (!deepLink) return;
  openMissionLink(deepLink, (href) => router.push(href)).catch(() =>
    showErrorToast(t('engagement.season.toasts.missionOpenFailed', 'This mission couldn’t be opened')),
  );
}
