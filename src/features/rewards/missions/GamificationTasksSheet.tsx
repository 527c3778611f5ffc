import { useEffect, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useFreshReads } from '@/core/query/useFreshReads';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { useGamification } from '../GamificationProvider';
import { gamificationKeys } from '../gamificationQueries';
import { CampaignList } from './CampaignList';
import { CheckInCard } from './CheckInCard';
import { useOpenCampaign } from './openCampaign';

/** What there is to do today: the check-in, and the season's missions. */
export function GamificationTasksSheet({ onClose, scrollRef }: SheetControls) {
  const { t } = useTranslation();
  const { spacing } = useUnistyles().theme;
  const paddingBottom = useBottomSafeArea() + spacing.xxl;
  const { campaigns, isCampaignsLoading, failed, refreshRewardsData } = useGamification((season) => season);
  useRefreshWhenMissing();
  // The season was read when the app started.
  useFreshReads([gamificationKeys.all], true);
  const openCampaign = useOpenCampaign({
    close: () => dismissSheet(SHEET_IDS.GAMIFICATION_TASKS),
    sports: '/(tabs)/prediction?section=sports',
    failure: t('sheets.tasks.genericFailed', 'That didn’t work. Please try again.'),
  });
  return (
    <View style={styles.sheet} testID="gamification-tasks">
      <SheetHeader
        title={t('sheets.tasks.title', 'Daily tasks')}
        onClose={onClose}
        testID="gamification-tasks.header"
      />
      <ScrollView
        ref={scrollRef}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
        contentContainerStyle={[styles.content, { paddingBottom }]}
      >
        <CheckInCard />
        <CampaignList
          campaigns={campaigns}
          isLoading={isCampaignsLoading}
          onRetry={failed.campaigns ? refreshRewardsData : undefined}
          onCampaignPress={(campaign) => void openCampaign(campaign)}
        />
      </ScrollView>
    </View>
  );
}

/** Asks once: a guest never gets a balance, and a backend that is down is not to be asked again and again. */
function useRefreshWhenMissing(): void {
  const { isLoaded, isLoading, refreshRewardsData } = useGamification((season) => season);
  const hasAsked = useRef(false);
  const isMissing = !isLoaded && !isLoading;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the function is another one after every answer
  useEffect(() => {
    if (!isMissing || hasAsked.current) return;
    hasAsked.current = true;
    refreshRewardsData();
  }, [isMissing]);
}

const styles = StyleSheet.create((theme) => ({
  sheet: { flex: 1, minHeight: 0 },
  scroll: { flex: 1, minHeight: 0 },
  content: {
    gap: theme.spacing.xl,
    paddingHorizontal: theme.layout.pageGutter,
    paddingTop: theme.spacing.sm,
  },
}));
