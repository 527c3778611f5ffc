import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuthStore } from '@/core/auth/authStore';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar, getInitials } from '@/ui/display/Avatar';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { MenuMarks, type MenuMarksProps } from './MenuMarks';

export interface SwipeMenuAction extends MenuMarksProps {
  id: string;
  label: string;
  accessibilityLabel?: string;
  icon: { name: string; sf?: string };
}

export function SwipeMenuActionRow({ action, onPress }: { action: SwipeMenuAction; onPress: () => void }) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={action.accessibilityLabel ?? action.label}
      onPress={onPress}
      style={styles.row}
      testID={`app-swipe-menu.${action.id}`}
    >
      <NativeIcon {...action.icon} size={responsiveSize(22)} color={colors.typography} />
      <Text variant="body" fontWeight="semiBold" numberOfLines={1} style={styles.label}>
        {action.label}
      </Text>
      <MenuMarks badge={action.badge} showStatusDot={action.showStatusDot} />
    </MotionPressable>
  );
}

/** Whose menu it is. Without `onPress` it only shows. */
export function SwipeMenuAccountRow({ onPress }: { onPress?: () => void }) {
  const user = useAuthStore((state) => state.user);
  const name = user?.userName?.trim() ?? '';
  const content = (
    <>
      <Avatar source={user?.avatar} initials={getInitials(name)} size={responsiveSize(56)} />
      <Text variant="heading" numberOfLines={1}>{`@${name}`}</Text>
    </>
  );
  if (!onPress) return <View style={styles.account}>{content}</View>;
  return (
    <MotionPressable feedback="row" accessibilityRole="button" onPress={onPress} style={styles.account}>
      {content}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.lg,
    minHeight: theme.layout.rowMinHeight,
    paddingHorizontal: theme.spacing.xxl,
  },
  label: { flex: 1 },
  account: { gap: theme.spacing.md, padding: theme.spacing.xxl },
}));
