import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { countText } from '@/ui/badge/badgeText';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { haptics } from '@/ui/haptics';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { headerStyleSheet as styles } from './headerStyleSheet';
import type { HeaderAction } from './headerVariants';

/** One action of a header: a round icon or a word. */
export function ActionButton({ action }: { action: HeaderAction }) {
  const { id, variant, icon, text, onPress, badge, accessibilityLabel } = action;
  const { colors } = useUnistyles().theme;
  const press =
    onPress &&
    (() => {
      haptics.tap();
      onPress();
    });
  const count = badge?.count;
  return (
    <View testID={`header.action.${id}`}>
      {variant === 'icon' ? (
        <GlassIconButton
          family="MaterialCommunityIcons"
          icon={icon}
          iconSize={22}
          iconColor={colors.typography}
          badgeLabel={count || undefined}
          accessibilityLabel={accessibilityLabel ?? id}
          onPress={press}
        />
      ) : (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={accessibilityLabel}
          disabled={!press}
          onPress={press}
          style={styles.textAction}
        >
          <Text variant="body" fontWeight="semiBold">
            {text}
          </Text>
          {count ? <Text variant="caption">{countText(count)}</Text> : null}
        </MotionPressable>
      )}
      {badge?.showDot && <View style={styles.dot} />}
    </View>
  );
}
