import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useFreshReads } from '@/core/query/useFreshReads';
import { SettingsForm } from '@/features/settings/kit/SettingsForm';
import { SettingsPage } from '@/features/settings/kit/SettingsPage';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { LatestDigest } from '../delivery/LatestDigest';
import { socialDigestQueryKeys } from '../digestQueries';
import { DigestNotice } from './DigestNotice';
import { DigestPositions } from './DigestPositions';
import { DigestSchedule } from './DigestSchedule';
import { type MorningDigestSettings, useMorningDigestSettings } from './useMorningDigestSettings';

/** Where the morning digest is switched on and off, and gets its time. */
export function MorningDigestSettingsScreen() {
  const { t } = useTranslation();
  const settings = useMorningDigestSettings();
  useFreshReads([socialDigestQueryKeys.all], useIsScreenShown());
  const { colors } = useUnistyles().theme;
  return (
    <SettingsPage
      title={t('settings.digest.title', 'Morning digest')}
      contentContainerStyle={styles.page}
      testID="morning-digest.screen"
    >
      {settings.shown ? (
        <Content settings={settings} />
      ) : settings.isLoading ? (
        <ActivityIndicator
          color={colors.secondaryText}
          accessibilityLabel={t('digest.loading', 'Loading your digest…')}
          style={styles.loading}
          testID="morning-digest.loading"
        />
      ) : (
        <LoadFailure
          title={t('digest.loadFailed.title', 'Your digest could not be loaded')}
          subtitle={t('digest.loadFailed.text', 'Check your connection and try again.')}
          onRetry={settings.retry}
          testID="morning-digest.error"
        />
      )}
    </SettingsPage>
  );
}

function Content({ settings }: { settings: MorningDigestSettings }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const { preferences, shown, savingAction, failedAction, isOffered, toggleDigest } = settings;
  const isOn = shown?.enabled === true;
  const maySwitch = isOn || (isOffered && preferences?.eligibility.eligible === true);
  const isSwitching = savingAction === 'enable' || savingAction === 'disable';
  const hasFailed = failedAction === 'enable' || failedAction === 'disable' || failedAction === 'reconnect';
  return (
    <>
      <View style={styles.header}>
        <View style={styles.badge}>
          <NativeIcon name="sunny-outline" size={sizes.iconXl} color={colors.typography} />
        </View>
        <Text variant="body" color="secondary" align="center">
          {t(
            'digest.intro',
            'One private summary a day: the markets you saved, the people you follow and the daily brief.',
          )}
        </Text>
      </View>
      <DigestNotice settings={settings} />
      <SettingsForm
        scrollEnabled={false}
        testID="morning-digest.switch"
        sections={[
          {
            key: 'digest',
            items: [
              {
                key: 'enabled',
                title: t('settings.digest.title', 'Morning digest'),
                subtitle: t('digest.switchHint', 'Arrives as a notification. Turns push alerts on, too.'),
                value: isOn,
                disabled: !maySwitch || savingAction !== null,
                loading: isSwitching,
                error: hasFailed
                  ? t('settings.form.saveError', 'Could not save your preference. Try again.')
                  : undefined,
                onValueChange: toggleDigest,
                testID: 'morning-digest.enabled',
              },
            ],
          },
        ]}
      />
      {preferences?.preference.enabled && isOn && (
        <>
          <DigestSchedule settings={settings} />
          <DigestPositions settings={settings} />
        </>
      )}
      <LatestDigest deliveryId={preferences?.latestDeliveryId ?? null} />
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: theme.spacing.xxl, paddingTop: theme.spacing.lg },
  loading: { paddingVertical: theme.spacing.xxxl },
  header: { alignItems: 'center', gap: theme.spacing.lg, paddingHorizontal: theme.spacing.lg },
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    width: theme.sizes.containerXl,
    height: theme.sizes.containerXl,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.warningSoft,
  },
}));
