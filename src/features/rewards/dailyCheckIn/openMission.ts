import { type Href, router } from 'expo-router';
import { toasts } from '@/core/toasts';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { t } from '@/ui/language';
import { openMissionLink } from '../missions/openMissionLink';

/** Opens what the reward screen offers to do next. */
export function openMission(deepLink: string | undefined): void {
  if (!deepLink) return;
  openMissionLink(deepLink, openPage).catch(() =>
    toasts.error(t('engagement.season.toasts.missionOpenFailed', 'This mission couldn’t be opened')),
  );
}

/** The reward may stand over the open tasks, and the page would come up under them. */
function openPage(href: Href): void {
  dismissSheet(SHEET_IDS.GAMIFICATION_TASKS).catch(() => undefined);
  router.push(href);
}
