import type { Href } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { PREDICTION_SECTION_DEFAULT_ROUTE } from '@/frame/routes/predictionSections';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { usePredictionCategoryBookmarks } from './categoryBookmarks';
import type { ShownCategory } from './categoryRules';

export const leaveCategory = () => goBack(PREDICTION_SECTION_DEFAULT_ROUTE as Href);

/** The way back, and once the category is known its name and its bookmark. */
export function CategoryHeader({ shown }: { shown?: ShownCategory }) {
  return (
    <SmoothScreenHeader
      titleAlign="left"
      backButton={{ onPress: leaveCategory }}
      title={shown && <CategoryTitle {...shown} />}
      rightSlot={shown && <CategoryBookmark {...shown} />}
      style={styles.header}
      testID="prediction.category.header"
    />
  );
}

function CategoryTitle({ category, topic }: ShownCategory) {
  const { label, icon, color } = category;
  const caption = topic?.slug === category.id ? undefined : topic?.label;
  return (
    <View style={styles.title}>
      <View style={[styles.tile, { backgroundColor: withAlpha(color, 0.16) }]}>
        <NativeIcon name={icon} size={responsiveSize(20)} color={color} />
      </View>
      <View style={styles.names}>
        <Text variant="h3" fontWeight="bold" accessibilityRole="header" numberOfLines={1}>
          {label}
        </Text>
        {caption ? (
          <Text variant="caption" color="secondary" numberOfLines={1}>
            {caption}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

function CategoryBookmark({ category }: ShownCategory) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { isCategoryBookmarked, toggleCategoryBookmark } = usePredictionCategoryBookmarks();
  const isSaved = isCategoryBookmarked(category);
  const named = { category: category.label };
  return (
    <GlassIconButton
      icon={isSaved ? 'bookmark' : 'bookmark-outline'}
      sf={isSaved ? 'bookmark.fill' : 'bookmark'}
      iconColor={colors.typography}
      active={isSaved}
      accessibilityLabel={
        isSaved
          ? t('prediction.category.unsave', 'Remove {{category}} from saved', named)
          : t('prediction.category.save', 'Save {{category}}', named)
      }
      onPress={() => {
        haptics.select();
        toggleCategoryBookmark(category);
      }}
      testID="prediction.category.bookmark"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  header: { paddingHorizontal: theme.layout.pageGutter },
  title: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  tile: {
    width: responsiveSize(38),
    height: responsiveSize(38),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
  },
  names: { flexShrink: 1 },
}));
