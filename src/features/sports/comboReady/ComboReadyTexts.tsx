import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatNumber } from '@/platform/formats';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { type Translate, useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

/** Explains the feed above its first card. */
export function ComboReadyIntro({ total }: { total: number }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <Surface padding="standard" style={styles.intro} testID="sports.comboReady.intro">
      <NativeIcon
        family="MaterialCommunityIcons"
        name="layers-triple-outline"
        size={sizes.iconLg}
        color={colors.primary}
      />
      <View style={styles.texts}>
        <View style={styles.title}>
          <Text variant="body" fontWeight="semiBold" accessibilityRole="header" style={styles.shrink}>
            {t('sports.comboReady.title', 'Combo-ready picks')}
          </Text>
          {total > 0 && (
            <Text variant="body" fontWeight="semiBold" style={styles.total}>
              {formatNumber(total)}
            </Text>
          )}
        </View>
        <Text variant="bodySmall" color="secondary">
          {t('sports.comboReady.subtitle', 'Choose normally, then add an eligible outcome to your Combo.')}
        </Text>
      </View>
    </Surface>
  );
}

interface ComboReadyEmptyProps {
  status: string;
  isError: boolean;
  onRetry: () => void;
}

function getEmptyTexts(status: string, t: Translate) {
  if (status === 'warming') {
    return {
      title: t('sports.comboReady.warmingTitle', 'Finding Combo-ready picks'),
      subtitle: t('sports.comboReady.warmingSubtitle', 'This should only take a moment.'),
    };
  }
  return {
    glyph: 'layers-search-outline',
    title: t('sports.comboReady.emptyTitle', 'No Combo-ready picks in this sport'),
    subtitle: t(
      'sports.comboReady.emptySubtitle',
      'Try All or another sport. Regular markets are unchanged.',
    ),
  };
}

export function ComboReadyEmpty({ status, isError, onRetry }: ComboReadyEmptyProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  // A feed that is being prepared is not a failed one, even while a request fails.
  if (status === 'unavailable' || (isError && status !== 'warming')) {
    return (
      <LoadFailure
        title={t('sports.comboReady.unavailableTitle', 'Combo-ready picks are unavailable')}
        subtitle={t(
          'sports.comboReady.unavailableSubtitle',
          'Pull to refresh or keep browsing regular markets.',
        )}
        onRetry={onRetry}
        testID="sports.comboReady.empty"
      />
    );
  }
  const { glyph, title, subtitle } = getEmptyTexts(status, t);
  return (
    <View style={styles.empty} testID="sports.comboReady.empty">
      {glyph ? (
        <NativeIcon
          family="MaterialCommunityIcons"
          name={glyph}
          size={responsiveSize(32)}
          color={colors.secondaryText}
        />
      ) : (
        <ActivityIndicator color={colors.primary} />
      )}
      <Text variant="body" fontWeight="semiBold" align="center">
        {title}
      </Text>
      <Text variant="bodySmall" color="secondary" align="center">
        {subtitle}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  intro: { flexDirection: 'row', gap: theme.spacing.md },
  texts: { flex: 1, gap: theme.spacing.xs },
  title: { flexDirection: 'row', alignItems: 'baseline', gap: theme.spacing.sm },
  shrink: { flexShrink: 1 },
  total: { color: theme.colors.primary, ...tabularFigures },
  empty: {
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingVertical: theme.layout.sectionGap,
    paddingHorizontal: theme.layout.sectionGap,
  },
}));
