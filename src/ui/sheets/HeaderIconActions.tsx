import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { countText } from '@/ui/badge/badgeText';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { GlassGroup } from '@/ui/controls/glass/GlassSurface';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { FeedbackPressable, usePressFeedback } from '@/ui/motion/pressFeedback';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

export interface HeaderIconAction {
  id: string;
  icon?: string;
  sf?: string;
  family?: IconFamily;
  /** In place of the glyph, in the plain form only. */
  label?: string;
  /** Without it the button is disabled. */
  onPress?: () => void;
  disabled?: boolean;
  active?: boolean;
  badgeLabel?: number | string;
  accessibilityLabel?: string;
  testID?: string;
  iconSize?: number;
  iconColor?: string;
}

interface HeaderIconActionsProps {
  actions: readonly HeaderIconAction[];
  variant?: 'glass' | 'plain';
  style?: StyleProp<ViewStyle>;
  buttonStyle?: StyleProp<ViewStyle>;
  /** Of idle buttons. */
  iconColor?: string;
  iconSize?: number;
  testID?: string;
}

/** The icon buttons of a screen's or a sheet's header. */
export function HeaderIconActions({
  actions,
  variant = 'glass',
  style,
  buttonStyle,
  iconColor,
  iconSize = variant === 'glass' ? 18 : 24,
  testID,
}: HeaderIconActionsProps) {
  const { colors } = useUnistyles().theme;
  const colorOf = (action: HeaderIconAction, idle: string) =>
    action.iconColor ?? (action.active ? colors.primary : (iconColor ?? idle));
  if (variant === 'plain') {
    return (
      <View testID={testID} style={[headerIconActionsStyles.row, style]}>
        {actions.map((action) => (
          <PlainAction
            key={action.id}
            action={action}
            color={colorOf(action, colors.typography)}
            size={action.iconSize ?? iconSize}
            style={buttonStyle}
          />
        ))}
      </View>
    );
  }
  return (
    <GlassGroup spacing={4} testID={testID} style={[headerIconActionsStyles.row, style]}>
      {actions.map(({ id, label: _label, ...action }) => (
        <GlassIconButton
          key={id}
          {...action}
          iconSize={action.iconSize ?? iconSize}
          iconColor={colorOf({ id, ...action }, colors.secondaryText)}
          hitSlop={TOUCH_AREA}
          style={[headerIconActionsStyles.glassButton, buttonStyle]}
        />
      ))}
    </GlassGroup>
  );
}

function PlainAction({
  action,
  color,
  size,
  style,
}: {
  action: HeaderIconAction;
  color: string;
  size: number;
  style?: StyleProp<ViewStyle>;
}) {
  const { active = false, badgeLabel } = action;
  const isDisabled = action.disabled === true || !action.onPress;
  const press = usePressFeedback({ disabled: isDisabled, disabledOpacity: 0.45 });
  const badge = typeof badgeLabel === 'number' ? countText(badgeLabel, 9) : badgeLabel;
  return (
    <FeedbackPressable
      {...press.handlers}
      {...spokenState({ disabled: isDisabled, selected: active })}
      accessibilityRole="button"
      accessibilityLabel={action.accessibilityLabel}
      disabled={isDisabled}
      onPress={action.onPress}
      hitSlop={TOUCH_AREA}
      testID={action.testID}
      style={[
        headerIconActionsStyles.plainButton,
        active && headerIconActionsStyles.activeButton,
        style,
        press.style,
      ]}
    >
      {action.label ? (
        <Text variant="bodySmall" fontWeight="semiBold">
          {action.label}
        </Text>
      ) : (
        <NativeIcon
          name={action.icon}
          sf={action.sf}
          family={action.family}
          size={responsiveSize(size)}
          weight={active ? 'bold' : 'semibold'}
          color={color}
        />
      )}
      {badge ? (
        <View style={headerIconActionsStyles.badge}>
          <Text variant="small" color="white" fontWeight="bold" lineHeight={13} allowFontScaling={false}>
            {badge}
          </Text>
        </View>
      ) : null}
    </FeedbackPressable>
  );
}

const TOUCH_AREA = { top: 10, bottom: 10, left: 6, right: 6 };

export const headerIconActionsStyles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: responsiveSize(16) },
  plainButton: {
    minWidth: responsiveSize(40),
    height: responsiveSize(40),
    borderRadius: responsiveSize(20),
    alignItems: 'center',
    justifyContent: 'center',
  },
  activeButton: { backgroundColor: withAlpha(theme.colors.primary, 0x10 / 255) },
  glassButton: {
    width: responsiveSize(40),
    height: responsiveSize(40),
    borderRadius: responsiveSize(20),
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
  },
  badge: {
    position: 'absolute',
    top: responsiveSize(3),
    right: responsiveSize(3),
    minWidth: responsiveSize(15),
    height: responsiveSize(15),
    paddingHorizontal: responsiveSize(3),
    borderRadius: responsiveSize(8),
    borderWidth: 1,
    borderColor: theme.colors.glassHighlight,
    backgroundColor: theme.colors.down,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
