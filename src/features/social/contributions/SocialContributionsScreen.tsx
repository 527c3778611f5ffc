import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatCount } from '@/core/figures';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { readableData } from '@/core/social/readableData';
import type { SocialXpProgress } from '@/core/social/records/xpRecords';
import { countComplete, useProgressReport } from '@/core/social/useProgressReport';
import { useSocialXpProgress } from '@/features/rewards/social/useSocialXpProgress';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Shimmer } from '@/ui/motion/Shimmer';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { MilestoneRow } from './MilestoneRow';

/** What the person has earned with contributions that others can use, and what else earns something. */
export function SocialContributionsScreen() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { isGuestMode, requireAuth } = useGuestGuard();
  const paddingBottom = useFloatingBottomBarOffset();
  const query = useSocialXpProgress();
  const progress = readableData(query);
  useProgressReport(progress, query.isError);
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID="social.contributions">
      <SmoothScreenHeader
        title={t('social.xp.title', 'Your contributions')}
        backButton={{ onPress: () => goBack('/feed') }}
      />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.page, { paddingBottom }]}
      >
        <View style={styles.intro}>
          <View style={styles.introTile}>
            <NativeIcon
              name="account-star-outline"
              family="MaterialCommunityIcons"
              size={24}
              color={colors.primary}
            />
          </View>
          <Text variant="bodySmall" color="secondary" style={styles.introCopy}>
            {t(
              'social.xp.intro',
              'You earn a fixed amount of XP for what helps others: a thesis, calls that turn out right, sources that speak against the crowd.',
            )}
          </Text>
        </View>
        {progress ? (
          <Progress progress={progress} />
        ) : isGuestMode ? (
          <EmptyState
            animated={false}
            icon="person-outline"
            title={t('social.xp.guest.title', 'Sign in to start earning')}
            subtitle={t('social.xp.guest.line', 'Contributions count for people with an account.')}
            primaryAction={{
              label: t('social.common.signIn', 'Sign in'),
              onPress: () => void requireAuth(t('social.auth.contribute', 'Earn social XP')),
            }}
            testID="social.xp.guest"
          />
        ) : query.isError ? (
          <LoadFailure
            title={t('social.xp.failed.title', 'Your progress didn’t load')}
            subtitle={t('social.xp.failed.line', 'Nothing is lost. Check your connection and try again.')}
            onRetry={() => void query.refetch()}
            testID="social.xp.failed"
          />
        ) : (
          <LoadingState />
        )}
      </ScrollView>
    </ScreenWrapper>
  );
}

function Progress({ progress }: { progress: SocialXpProgress }) {
  const { t } = useTranslation();
  const { milestones, pendingCounterSignals, socialXp } = progress;
  return (
    <>
      <Surface style={styles.panel} testID="social.xp.summary">
        <SummaryRow label={t('social.xp.total', 'Social XP')} value={formatCount(socialXp)} />
        <SummaryRow
          label={t('social.xp.completed', 'Milestones complete')}
          value={t('social.xp.completedOf', '{{complete}} of {{all}}', {
            complete: countComplete(progress),
            all: milestones.length,
          })}
        />
        <SummaryRow
          label={t('social.xp.pending', 'Sources awaiting review')}
          value={formatCount(pendingCounterSignals)}
          testID="social.xp.pending"
          isLast
        />
      </Surface>
      <SectionTitle>{t('social.xp.milestones', 'Milestones')}</SectionTitle>
      <Surface style={styles.panel}>
        {milestones.map((milestone) => (
          <MilestoneRow key={milestone.key} milestone={milestone} />
        ))}
      </Surface>
    </>
  );
}

interface SummaryRowProps {
  label: string;
  value: string;
  testID?: string;
  isLast?: boolean;
}

function SummaryRow({ label, value, testID, isLast = false }: SummaryRowProps) {
  return (
    <View style={[styles.summaryRow, !isLast && styles.separated]} testID={testID}>
      <Text variant="bodySmall" color="secondary" style={styles.summaryLabel}>
        {label}
      </Text>
      <Text variant="bodySmall" fontWeight="bold" style={tabularFigures}>
        {value}
      </Text>
    </View>
  );
}

function SectionTitle({ children }: { children: ReactNode }) {
  return (
    <Text variant="body" fontWeight="bold" accessibilityRole="header">
      {children}
    </Text>
  );
}

function LoadingState() {
  const { t } = useTranslation();
  return (
    <Surface
      padding="standard"
      accessible
      accessibilityLabel={t('social.xp.loading', 'Loading social XP progress')}
      style={styles.loading}
      testID="social.xp.loading"
    >
      <Shimmer width="80%" />
      <Shimmer width="48%" />
      <Shimmer width="80%" />
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter, paddingTop: theme.spacing.sm },
  intro: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  introTile: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    backgroundColor: theme.colors.primarySoft,
  },
  introCopy: { flex: 1, minWidth: 0 },
  panel: { paddingHorizontal: theme.layout.cardPadding },
  summaryRow: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
  },
  summaryLabel: { flex: 1, minWidth: 0 },
  separated: { borderBottomWidth: theme.border.width, borderBottomColor: theme.border.color },
  loading: { gap: theme.spacing.md },
}));
