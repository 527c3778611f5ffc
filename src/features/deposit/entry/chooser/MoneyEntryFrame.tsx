/*
 * Lays out a full screen for choosing a way to move money: a gradient, a header with a title and a
 * close button, and a scrolling column. The caller brings the texts and the options as children;
 * the frame holds no state and reports a close through `onClose`. The header stands outside the
 * scroll view, so the way out stays in reach however long the options get.
 */
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface MoneyEntryFrameProps {
  /**
   * Shown as given, like `intro`, so both must come in already translated; the frame translates
   * just the label of its close button.
   */
  title: string;
  /** How much there is now. */
  intro: string;
  /**
   * Runs on the press itself. The frame doesn't leave the screen on its own.
   */
  onClose: () => void;
  /** The ways for money to come in or go out. */
  children: ReactNode;
  /**
   * A prefix: `.background`, `.screen`, `.close` and `.intro` are added to it, so tests that look
   * for those follow a change here.
   */
  testID: string;
}

/** Where money begins its way into cash or out of it. */
export function MoneyEntryFrame({ title, intro, onClose, children, testID }: MoneyEntryFrameProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <BackgroundGradient testID={`${testID}.background`}>
      <ScreenWrapper atmosphere={false} style={styles.screen} testID={`${testID}.screen`}>
        <View style={styles.header}>
          <View style={styles.corner} />
          <Text variant="h3" fontWeight="bold" align="center" accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          <MotionPressable
            accessibilityRole="button"
            accessibilityLabel={t('common.close', 'Close')}
            onPress={onClose}
            style={styles.corner}
            testID={`${testID}.close`}
          >
            <NativeIcon name="close" size={sizes.iconLg} color={colors.typography} />
          </MotionPressable>
        </View>
        <ScrollView contentContainerStyle={styles.content} showsVerticalScrollIndicator={false}>
          <Text variant="bodySmall" color="secondary" testID={`${testID}.intro`}>
            {intro}
          </Text>
          {children}
        </ScrollView>
      </ScreenWrapper>
    </BackgroundGradient>
  );
}

/**
 * `corner` is used twice, for the close button and for an empty view opposite it. Their equal
 * widths keep the title in the middle, as it takes all the room between them.
 */
const styles = StyleSheet.create((theme) => ({
  /** The gradient behind it shows through. */
  screen: { backgroundColor: 'transparent' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingVertical: theme.spacing.sm,
    paddingHorizontal: theme.spacing.md,
  },
  corner: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { flex: 1 },
  content: {
    gap: theme.layout.cardStackGap,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.xxl,
  },
}));
