import { Image, type ImageSource } from 'expo-image';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import type { ButtonVariant } from '@/ui/controls/buttonStyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { breathing, useEndless } from '@/ui/motion/endless';
import { Text } from '@/ui/text/Text';
import { EmptyButton, EmptyContent } from './Empty';
import { EMPTY_STATE_PRESETS, type EmptyStatePreset, type EmptyStateVariant } from './emptyStatePresets';
import {
  type EmptyStateSize,
  getEmptyStateContainerStyle,
  getIconSize,
  getSubtitleStyle,
  getTitleStyle,
  emptyStateStyleSheet as sheet,
} from './emptyStateStyles';

export interface EmptyStateAction {
  /** Without one the preset's label is taken. */
  label?: string;
  onPress: () => void;
  /** Of the primary action only. */
  variant?: ButtonVariant;
  testID?: string;
}

export interface EmptyStateProps {
  /** The preset that fills in what the caller leaves out. */
  variant?: EmptyStateVariant;
  icon?: string;
  title?: string;
  subtitle?: string;
  size?: EmptyStateSize;
  primaryAction?: EmptyStateAction;
  secondaryAction?: EmptyStateAction;
  /** The picture breathes gently. */
  animated?: boolean;
  /** A moving picture (WebP or GIF) in place of the icon. */
  animationSource?: ImageSource | number;
  useSadEmoji?: boolean;
  testID?: string;
  children?: ReactNode;
}

/** What lists, feeds and screens show when they have nothing, or could not load it. */
export function EmptyState({
  variant = 'default',
  size = 'medium',
  primaryAction,
  secondaryAction,
  animated = true,
  animationSource,
  useSadEmoji = false,
  testID,
  children,
  ...own
}: EmptyStateProps) {
  const { colors } = useUnistyles().theme;
  const preset: EmptyStatePreset = EMPTY_STATE_PRESETS[variant];
  const glyphSize = getIconSize(size);
  const breath = useEndless(BREATHING, animated && animationSource === undefined);
  return (
    <View testID={testID} style={getEmptyStateContainerStyle(size, sheet)}>
      <Animated.View aria-hidden style={[sheet.media, breath]}>
        {animationSource !== undefined ? (
          <Image source={animationSource} contentFit="contain" style={ANIMATION} />
        ) : useSadEmoji ? (
          <Text style={{ fontSize: glyphSize * 1.4, lineHeight: glyphSize * 1.8 }}>{SAD_FACE}</Text>
        ) : (
          <NativeIcon
            name={own.icon ?? preset.icon}
            size={responsiveSize(glyphSize)}
            color={colors.secondaryText}
          />
        )}
      </Animated.View>
      <Text accessibilityRole="header" style={getTitleStyle(size, sheet)}>
        {own.title ?? preset.title}
      </Text>
      <Text style={getSubtitleStyle(size, sheet)}>{own.subtitle ?? preset.subtitle}</Text>
      {(primaryAction || secondaryAction) && (
        <EmptyContent style={sheet.actions}>
          {primaryAction && (
            <EmptyButton
              size="sm"
              variant={primaryAction.variant ?? 'softPrimary'}
              onPress={primaryAction.onPress}
              testID={primaryAction.testID ?? (testID && `${testID}-primary-action`)}
            >
              {primaryAction.label ?? preset.primaryActionLabel ?? 'Action'}
            </EmptyButton>
          )}
          {secondaryAction && (
            <EmptyButton
              size="sm"
              variant="secondary"
              onPress={secondaryAction.onPress}
              testID={secondaryAction.testID ?? (testID && `${testID}-secondary-action`)}
            >
              {secondaryAction.label ?? preset.secondaryActionLabel ?? 'Learn More'}
            </EmptyButton>
          )}
        </EmptyContent>
      )}
      {children ? <View style={sheet.extra}>{children}</View> : null}
    </View>
  );
}

const BREATHING = breathing(1.05);
const SAD_FACE = '😔';
/** Plain, because our stylesheets do not reach into the image component in the browser. */
const ANIMATION = { width: 96, height: 96 };
