import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';

/** Saves all rounds of a card's series, not only the one that runs. */
export function SaveSeriesButton({ isSaved, onPress }: { isSaved: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="compact"
      role="button"
      aria-label={
        isSaved
          ? t('prediction.card.removeBookmark', 'Remove from watchlist')
          : t('prediction.card.bookmark', 'Save to watchlist')
      }
      accessibilityState={{ selected: isSaved }}
      hitSlop={8}
      testID="upOrDown.card.save"
      style={styles.button}
      onPress={(press) => {
        press.stopPropagation();
        haptics.select();
        onPress();
      }}
    >
      <NativeIcon
        name={isSaved ? 'bookmark' : 'bookmark-outline'}
        size={20}
        color={isSaved ? colors.primary : colors.tertiaryText}
      />
    </MotionPressable>
  );
}

const styles = StyleSheet.create({
  button: { width: 28, height: 40, alignItems: 'center', justifyContent: 'center', marginRight: -4 },
});
