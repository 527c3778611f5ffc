import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useSocialDigestPreferences } from './digestQueries';

/** Invites whoever may have a morning digest and has none. */
export function MorningDigestOptInCard() {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const { user } = useAuth();
  const isOffered = useFeatureFlag('socialMorningDigest') && user !== null;
  const { data } = useSocialDigestPreferences({ enabled: isOffered });
  if (!isOffered || !data?.eligibility.eligible || data.preference.enabled) return null;
  return (
    <View style={styles.card} testID="social.digest.prompt">
      <View style={styles.row}>
        <NativeIcon name="sunny-outline" size={sizes.iconLg} color={colors.typography} />
        <View style={styles.texts}>
          <Text variant="body" fontWeight="semiBold">
            {t('digest.prompt.title', 'Make this a morning habit')}
          </Text>
          <Text variant="bodySmall" color="secondary">
            {t(
              'digest.prompt.text',
              'Choose a time for market context, followed activity, and optional exact-account position updates.',
            )}
          </Text>
        </View>
      </View>
      <Button
        variant="secondary"
        size="small"
        accessibilityLabel={t('digest.prompt.configure', 'Configure Morning digest')}
        onPress={() => router.push('/settings/morning-digest')}
        testID="social.digest.prompt.configure"
      >
        {t('digest.prompt.setUp', 'Set up')}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
}));
