import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isPushOffered } from '@/core/pushRegistration';
import { explainNoPush } from '@/features/settings/notifications/explainNoPush';
import { openAppSettings } from '@/platform/links';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useSpokenAlert } from '@/ui/feedback/spokenAlert';
import { type Translate, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import type { MorningDigestSettings } from './useMorningDigestSettings';

interface Notice {
  key: string;
  message: string;
  action?: { label: string; onPress: () => unknown };
}

/** What keeps the digest from coming, and what helps. */
function findNotice(settings: MorningDigestSettings, t: Translate): Notice | null {
  const { preferences, isPermissionMissing, isOffered, reconnect, forgetPermission } = settings;
  if (isPermissionMissing && !isPushOffered()) return { key: 'permission', message: explainNoPush(t) };
  if (isPermissionMissing) {
    return {
      key: 'permission',
      message: t(
        'digest.notice.permission',
        'The digest comes as a notification, and notifications are off for Nuvra on this device. Allow them, then try again.',
      ),
      action: openAppSettings && {
        label: t('digest.notice.openSettings', 'Open device settings'),
        onPress() {
          forgetPermission();
          return openAppSettings?.();
        },
      },
    };
  }
  if (preferences?.preference.enabled) {
    if (preferences.system.reachable) return null;
    return {
      key: 'unreachable',
      message: t(
        'digest.notice.unreachable',
        'Your digest is on, but it can’t reach you: push alerts are off.',
      ),
      action: { label: t('digest.notice.reconnect', 'Turn on push alerts'), onPress: reconnect },
    };
  }
  if (!isOffered) {
    return { key: 'closed', message: t('digest.notice.closed', 'The morning digest is taking a break.') };
  }
  if (preferences?.eligibility.eligible) return null;
  return {
    key: 'eligibility',
    message: t(
      'digest.notice.eligibility',
      'Read one daily brief to its end first. Then you know whether you want one every morning.',
    ),
    action: {
      label: t('digest.notice.openBriefs', 'Open the daily briefs'),
      onPress: () => router.push('/news'),
    },
  };
}

export function DigestNotice({ settings }: { settings: MorningDigestSettings }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const notice = findNotice(settings, t);
  const alert = useSpokenAlert(notice?.key === 'permission' ? notice.message : undefined);
  if (!notice) return null;
  const { key, message, action } = notice;
  return (
    <View {...alert} style={styles.notice} testID={`morning-digest.notice.${key}`}>
      <View style={styles.row}>
        <NativeIcon name="information-circle-outline" size={sizes.iconMd} color={colors.typography} />
        <Text variant="bodySmall" style={styles.message}>
          {message}
        </Text>
      </View>
      {action && (
        <Button
          variant="secondary"
          size="small"
          disabled={settings.savingAction !== null}
          onPress={() => void action.onPress()}
          testID="morning-digest.notice.action"
        >
          {action.label}
        </Button>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  notice: {
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.colors.warningSoft,
  },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.sm },
  message: { flex: 1, minWidth: 0 },
}));
