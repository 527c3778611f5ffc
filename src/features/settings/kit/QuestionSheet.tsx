import type { ReactNode, Ref } from 'react';
import { ScrollView, type ScrollViewInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button, type ButtonProps } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';

const TONES = {
  accent: { color: 'primary', ground: 'primarySoft' },
  warning: { color: 'warning', ground: 'warningSoft' },
  danger: { color: 'error', ground: 'dangerSoft' },
} as const;

export interface QuestionSheetProps {
  icon: string;
  tone: keyof typeof TONES;
  title: string;
  text?: string;
  /** More to know before answering. */
  children?: ReactNode;
  /** The answers, side by side. */
  buttons: readonly (Pick<ButtonProps, 'variant' | 'loading' | 'onPress' | 'testID'> & { label: string })[];
  scrollRef?: Ref<ScrollViewInstance>;
  testID: string;
}

/** The content of a sheet that asks one thing. It also loads with the app, so it takes nothing heavy. */
export function QuestionSheet({
  icon,
  tone,
  title,
  text,
  children,
  buttons,
  scrollRef,
  testID,
}: QuestionSheetProps) {
  const { colors, sizes } = useUnistyles().theme;
  const { color, ground } = TONES[tone];
  return (
    <View style={styles.sheet} testID={testID}>
      {/* With large text it may be taller than the screen. The answers stay in reach. */}
      <ScrollView ref={scrollRef} contentContainerStyle={styles.question}>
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
      </ScrollView>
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
  sheet: { flexShrink: 1 },
  question: {
    gap: theme.spacing.xl,
    paddingHorizontal: theme.layout.pageGutter,
    paddingTop: theme.spacing.xxl,
    paddingBottom: theme.spacing.sm,
  },
  badge: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: theme.sizes.containerXl,
    height: theme.sizes.containerXl,
    borderRadius: theme.radius.full,
  },
  texts: { gap: theme.spacing.sm },
  buttons: {
    flexDirection: 'row',
    gap: theme.spacing.md,
    paddingTop: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.layout.pageGutter,
  },
  button: { flex: 1 },
}));
