import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button, type ButtonProps } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';

const TONES = {
  accent: { color: 'primary', ground: 'primarySoft' },
  warning: { color: 'warning', ground: 'warningSoft' },
  danger: { color: 'error', ground: 'dangerSoft' },
} as const;

interface QuestionSheetProps {
  icon: string;
  tone: keyof typeof TONES;
  title: string;
  text?: string;
  /** More to know before answering. */
  children?: ReactNode;
  /** The answers, side by side. */
  buttons: readonly (Pick<ButtonProps, 'variant' | 'loading' | 'onPress' | 'testID'> & { label: string })[];
  testID: string;
}

/** The content of a sheet that asks one thing. It also loads with the app, so it takes nothing heavy. */
export function QuestionSheet({ icon, tone, title, text, children, buttons, testID }: QuestionSheetProps) {
  const { colors, sizes } = useUnistyles().theme;
  const { color, ground } = TONES[tone];
  return (
    <View style={styles.sheet} testID={testID}>
      <View style={[styles.badge, { backgroundColor: colors[ground] }]}>
        <NativeIcon name={icon} size={sizes.iconXl} color={colors[color]} />
      </View>
      <View style={styles.texts}>
        <Text variant="h2" align="center" accessibilityRole="header">
          {title}
        </Text>
        {text ? (
          <Text variant="bodySmall" color="secondary" align="center">
            {text}
          </Text>
        ) : null}
      </View>
      {children}
      <View style={styles.buttons}>
        {buttons.map(({ label, ...button }) => (
          <Button key={label} variant="secondary" size="large" style={styles.button} {...button}>
            {label}
          </Button>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { gap: theme.spacing.xl, padding: theme.layout.pageGutter, paddingTop: theme.spacing.xxl },
  badge: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: theme.sizes.containerXl,
    height: theme.sizes.containerXl,
    borderRadius: theme.radius.full,
  },
  texts: { gap: theme.spacing.sm },
  buttons: { flexDirection: 'row', gap: theme.spacing.md },
  button: { flex: 1 },
}));
