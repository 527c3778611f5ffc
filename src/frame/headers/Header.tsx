import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useSimpleNavigationGuard } from '../navigationGuard';

interface HeaderProps {
  title?: string;
  /** Stands before the title. */
  emoji?: string;
  rightIcon?: ReactNode;
  backButton?: boolean;
  /** Takes the place of going back. */
  onBackPress?: () => void;
}

/** A plain row at the top of a screen: the way back, a title, and room for one more thing. */
export function Header({ title, emoji, rightIcon, backButton = true, onBackPress }: HeaderProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { back } = useSimpleNavigationGuard({ lockDuration: 700 });
  const leave = () => {
    haptics.select();
    if (onBackPress) onBackPress();
    else back();
  };
  return (
    <View style={styles.row}>
      {backButton && (
        <Pressable
          onPress={leave}
          accessibilityRole="button"
          accessibilityLabel={t('common.back', 'Back')}
          style={styles.side}
          testID="header.back"
        >
          <NativeIcon name="chevron-back" size={theme.sizes.iconLg} color={theme.colors.secondaryText} />
        </Pressable>
      )}
      {emoji ? (
        <Text variant="body" fontWeight="bold" style={styles.emoji}>
          {emoji}
        </Text>
      ) : null}
      <Text variant="overline" style={styles.title}>
        {title}
      </Text>
      <View style={[styles.side, styles.right]}>{rightIcon}</View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: theme.layout.controlMinHeight,
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.sm,
  },
  side: { flex: 1 },
  right: { alignItems: 'flex-end' },
  emoji: { marginRight: theme.spacing.sm },
  title: { marginLeft: theme.spacing.sm },
}));
