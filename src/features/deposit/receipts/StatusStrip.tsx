import type { StyleProp, ViewStyle } from 'react-native';
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useSpokenAlert } from '@/ui/feedback/spokenAlert';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export type StripStatus = 'waiting' | 'processing' | 'success' | 'attention';

interface StatusStripProps {
  status: StripStatus;
  /** "outlined" is a live status with an optional action, "filled" a summary that can be pressed as a whole. */
  variant?: 'outlined' | 'filled';
  title: string;
  description?: string;
  /** Outlined strips only, both together. */
  actionLabel?: string;
  onAction?: () => void;
  /** Filled strips only. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export const STATUS_STRIP_ICON_SIZE = responsiveSize(20);

/** Where money stands, in one row. */
export function StatusStrip({ variant = 'outlined', ...props }: StatusStripProps) {
  return variant === 'filled' ? <FilledStrip {...props} /> : <OutlinedStrip {...props} />;
}

type StripProps = Omit<StatusStripProps, 'variant'>;

function FilledStrip({ onPress, style, testID, ...body }: StripProps) {
  const { colors } = useUnistyles().theme;
  const look = [statusStripStyles.strip, statusStripStyles.filled, style];
  if (!onPress) {
    return (
      <View style={look} testID={testID}>
        <StripBody {...body} />
      </View>
    );
  }
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={[body.title, body.description].filter(Boolean).join('. ')}
      onPress={onPress}
      style={look}
      testID={testID}
    >
      <StripBody {...body} />
      <NativeIcon name="chevron-forward" size={responsiveSize(18)} color={colors.secondaryText} />
    </MotionPressable>
  );
}

function OutlinedStrip({ actionLabel, onAction, style, testID, ...body }: StripProps) {
  const { status, title, description } = body;
  const message = [title, description].filter(Boolean).join('. ');
  const alert = useSpokenAlert(status === 'attention' ? message : undefined, false);
  return (
    <View
      accessibilityLiveRegion="polite"
      {...alert}
      style={[statusStripStyles.strip, statusStripStyles.outlined, style]}
      testID={testID}
    >
      <StripBody {...body} />
      {actionLabel && onAction ? (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={actionLabel}
          onPress={onAction}
          style={statusStripStyles.action}
          testID={testID && `${testID}.action`}
        >
          <Text variant="bodySmall" fontWeight="semiBold" color="secondary">
            {actionLabel}
          </Text>
        </MotionPressable>
      ) : null}
    </View>
  );
}

function StripBody({ status, title, description }: Pick<StripProps, 'status' | 'title' | 'description'>) {
  return (
    <>
      <View style={statusStripStyles.mark}>
        <StatusMark status={status} />
      </View>
      <View style={statusStripStyles.texts}>
        <Text variant="bodySmall" fontWeight="semiBold">
          {title}
        </Text>
        {description ? (
          <Text variant="caption" color="secondary">
            {description}
          </Text>
        ) : null}
      </View>
    </>
  );
}

function StatusMark({ status }: { status: StripStatus }) {
  const { colors, semanticColors } = useUnistyles().theme;
  switch (status) {
    case 'waiting':
      return (
        <>
          <View style={statusStripStyles.halo} />
          <View style={statusStripStyles.dot} />
        </>
      );
    case 'processing':
      return <ActivityIndicator size="small" color={colors.secondaryText} />;
    case 'success':
      return (
        <NativeIcon name="checkmark-circle" size={STATUS_STRIP_ICON_SIZE} color={semanticColors.finance.up} />
      );
    default:
      return (
        <NativeIcon
          name="alert-circle-outline"
          size={STATUS_STRIP_ICON_SIZE}
          color={semanticColors.status.warning}
        />
      );
  }
}

const round = (diameter: number) => ({ width: diameter, height: diameter, borderRadius: diameter / 2 });

export const statusStripStyles = StyleSheet.create(({ spacing, radius, semanticColors }) => ({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: responsiveSize(64),
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    borderRadius: radius.lg,
  },
  filled: { backgroundColor: semanticColors.surface.interactive },
  outlined: { borderWidth: 1, borderColor: semanticColors.separator.subtle },
  mark: {
    width: STATUS_STRIP_ICON_SIZE,
    height: STATUS_STRIP_ICON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { ...round(responsiveSize(8)), backgroundColor: semanticColors.finance.up },
  halo: {
    ...round(responsiveSize(16)),
    position: 'absolute',
    opacity: 0.2,
    backgroundColor: semanticColors.finance.up,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  action: { minHeight: responsiveSize(44), justifyContent: 'center' },
}));
