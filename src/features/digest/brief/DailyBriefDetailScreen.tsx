import { type Href, router, useLocalSearchParams } from 'expo-router';
import { ScrollView } from 'react-native';
import { useFreshReads } from '@/core/query/useFreshReads';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { socialDigestQueryKeys } from '../digestQueries';
import { MorningDigestOptInCard } from '../MorningDigestOptInCard';
import { BriefLoading, BriefMissing } from './BriefStates';
import { briefPageStyles } from './briefPageStyles';
import { DailyBriefDetailContent } from './DailyBriefDetailContent';
import { dailyBriefQueryKeys, useDailyBriefBySlug } from './dailyBriefs';
import { useReadSignal } from './useReadSignal';

/** One issue of the daily brief. */
export function DailyBriefDetailScreen() {
  const { t } = useTranslation();
  const params = useLocalSearchParams<{ slug?: string | string[] }>();
  const [slug] = [params.slug].flat();
  const { data: brief, isLoading, error, refetch } = useDailyBriefBySlug(slug);
  const noteScroll = useReadSignal(slug);
  useFreshReads([dailyBriefQueryKeys.all, socialDigestQueryKeys.all], useIsScreenShown());
  return (
    <ScreenWrapper testID="daily-brief.detail.screen">
      <SmoothScreenHeader
        mode="title"
        title={t('news.kicker', 'The Daily Nuvra')}
        subtitle={brief && t('news.promise', 'Market context in under 3 minutes')}
        titleAlign="left"
        surface="transparent"
        backButton={{
          onPress: () => goBack('/news'),
          accessibilityLabel: t('news.backToArchive', 'Back to Zedid Eredi'),
        }}
        testID="daily-brief.detail.header"
      />
      {brief ? (
        <ScrollView
          onScroll={noteScroll}
          scrollEventThrottle={16}
          contentContainerStyle={briefPageStyles.page}
          testID="daily-brief.detail.scroll"
        >
          <DailyBriefDetailContent brief={brief} onActionPress={(route) => router.push(route as Href)} />
          <MorningDigestOptInCard />
        </ScrollView>
      ) : isLoading ? (
        <BriefLoading text={t('news.loading', 'Loading today’s brief…')} />
      ) : error && !isReadAccessRevoked(error) ? (
        <LoadFailure
          title={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')}
          onRetry={() => void refetch()}
          testID="daily-brief.detail.error"
        />
      ) : (
        <BriefMissing
          title={t('news.missing', 'Brief not found')}
          text={t('news.missingText', 'This issue may have moved or been archived.')}
          action={{
            label: t('news.openArchive', 'Open the archive →'),
            onPress: () => router.replace('/news'),
          }}
          testID="daily-brief.detail.missing"
        />
      )}
    </ScreenWrapper>
  );
}
