import { usePathname } from 'expo-router';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { useGamification, useGamificationNeedCheckIn } from '@/features/rewards/GamificationProvider';
import { selectOpenGamificationCount } from '@/features/rewards/gamificationSelectors';
import { openScreen } from '@/frame/navigationGuard';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useTranslation } from '@/ui/language';

/** Opens the day's tasks, with the number of those that are left. */
export function useTasksShortcut() {
  const { t } = useTranslation();
  const campaigns = useGamification((season) => season.campaigns);
  const openCount = selectOpenGamificationCount(campaigns, useGamificationNeedCheckIn());
  return {
    label: t('menu.tasks', 'Tasks'),
    accessibilityLabel: t('menu.openTasks', 'Open daily tasks'),
    badge: openCount > 0 ? openCount : null,
    run: () => void presentSheet(SHEET_IDS.GAMIFICATION_TASKS),
  };
}

/** Opens the season, while there is one. */
export function useAirdropShortcut() {
  const { t } = useTranslation();
  const isThere = usePathname() === '/airdrop';
  if (!useFeatureFlag('seasonXp')) return null;
  return {
    label: t('menu.airdrop', 'Airdrop'),
    run() {
      if (!isThere) openScreen('/airdrop');
    },
  };
}
