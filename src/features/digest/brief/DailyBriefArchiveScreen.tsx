import { type Href, router } from 'expo-router';
import { ScrollView } from 'react-native';
import { segment } from '@/core/backendPaths';
import { useFreshReads } from '@/core/query/useFreshReads';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { BriefLoading, BriefMissing } from './BriefStates';
import { briefPageStyles } from './briefPageStyles';
import { DailyBriefArchiveContent } from './DailyBriefArchiveContent';
import { dailyBriefQueryKeys, usePublishedDailyBriefs } from './dailyBriefs';

/** The issues of the daily brief. */
export function DailyBriefArchiveScreen() {
  const { t } = useTranslation();
  const { data, isError, refetch } = usePublishedDailyBriefs();
  useFreshReads([dailyBriefQueryKeys.archive], useIsScreenShown());
  return (
    <ScreenWrapper testID="daily-brief.archive.screen">
      <SmoothScreenHeader
        mode="title"
        title={t('news.title', 'Zedid Eredi')}
        titleAlign="left"
        surface="transparent"
        backButton={{
          onPress: () => goBack('/(tabs)/home'),
          accessibilityLabel: t('news.backToHome', 'Back to Home'),
        }}
        testID="daily-brief.archive.header"
      />
      <ScrollView contentContainerStyle={briefPageStyles.page}>
        {!data && isError ? (
          <LoadFailure
            title={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')}
            onRetry={() => void refetch()}
            testID="daily-brief.archive.error"
          />
        ) : !data ? (
          <BriefLoading text={t('news.loadingArchive', 'Loading Zedid Eredis…')} />
        ) : data.briefs.length > 0 ? (
          <DailyBriefArchiveContent
            briefs={data.briefs}
            onSelect={(slug) => router.push(`/news/${segment(slug)}` as Href)}
          />
        ) : (
          <BriefMissing
            title={t('news.none', 'No brief published yet')}
            text={t('news.noneText', 'The next Daily Nuvra will appear here after publication.')}
            testID="daily-brief.archive.empty"
          />
        )}
      </ScrollView>
    </ScreenWrapper>
  );
}
