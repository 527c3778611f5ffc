import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { VIVODARED_FONT_FAMILY } from '@/ui/text/typography';
import type { ThemeColor } from '@/ui/theme/theme';
import { useSpokenAlert } from './spokenAlert';

export type BannerTone = 'error' | 'warning' | 'info' | 'success' | 'primary';

export interface ErrorBannerProps {
  tone?: BannerTone;
  message: string;
  /** A glyph of the default icon family; every tone has one of its own. */
  icon?: string;
  action?: { label: string; onPress: () => void };
  /** Adds the close button. */
  onClose?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

const tones: Record<BannerTone, { ground: ThemeColor; text: ThemeColor; icon: string }> = {
  error: { ground: 'dangerSoft', text: 'down', icon: 'alert-circle' },
  warning: { ground: 'warningSoft', text: 'warning', icon: 'warning' },
  info: { ground: 'primarySoft', text: 'primary', icon: 'information-circle' },
  success: { ground: 'successSoft', text: 'up', icon: 'checkmark-circle' },
  primary: { ground: 'blueSoft', text: 'primary', icon: 'information-circle' },
};

/** One line about the state of a screen, with something to do about it. */
export function ErrorBanner({
  tone = 'error',
  message,
  icon,
  action,
  onClose,
  style,
  testID,
}: ErrorBannerProps) {
  const { colors } = useUnistyles().theme;
  const { t } = useTranslation();
  const look = tones[tone];
  const color = colors[look.text];
  const alert = useSpokenAlert(message, tone === 'error');
  return (
    <View
      {...alert}
      testID={testID}
      style={[errorBannerStyles.banner, { backgroundColor: colors[look.ground] }, style]}
    >
      <View style={errorBannerStyles.content}>
        <View style={errorBannerStyles.icon}>
          <NativeIcon name={icon ?? look.icon} size={responsiveSize(16)} color={color} />
        </View>
        <Text style={[errorBannerStyles.message, { color }]}>{message}</Text>
      </View>
      {action && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={action.label}
          hitSlop={SMALL_TARGET}
          onPress={action.onPress}
          testID={testID && `${testID}.action`}
          style={errorBannerStyles.action}
        >
          <Text style={[errorBannerStyles.actionLabel, { color }]}>{action.label}</Text>
        </MotionPressable>
      )}
      {onClose && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('common.close', 'Close')}
          hitSlop={SMALL_TARGET}
          onPress={onClose}
          testID={testID && `${testID}.close`}
          style={errorBannerStyles.close}
        >
          <NativeIcon name="close" size={responsiveSize(14)} color={color} />
        </MotionPressable>
      )}
    </View>
  );
}

/** The banner is low; its buttons are as easy to hit as any other. */
const SMALL_TARGET = { top: 12, bottom: 12, left: 6, right: 6 };

export const errorBannerStyles = StyleSheet.create((theme) => ({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: responsiveSize(8),
    paddingHorizontal: responsiveSize(16),
    borderRadius: responsiveSize(18),
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
  },
  content: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  icon: { marginRight: responsiveSize(8) },
  message: {
    flex: 1,
    fontFamily: VIVODARED_FONT_FAMILY.medium,
    fontSize: responsiveSize(10),
    lineHeight: responsiveSize(16),
  },
  action: {
    marginLeft: responsiveSize(10),
    paddingVertical: responsiveSize(4),
    paddingHorizontal: responsiveSize(8),
    borderRadius: responsiveSize(6),
  },
  actionLabel: { fontFamily: VIVODARED_FONT_FAMILY.semiBold, fontSize: responsiveSize(10) },
  close: { marginLeft: responsiveSize(8), padding: responsiveSize(4) },
}));
