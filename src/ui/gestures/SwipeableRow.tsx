import { type ReactNode, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Swipeable, { type SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import { impact, selection } from '@/platform/haptics';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { ignoreClickAfterDrag } from './dragClicks';
import { GesturePressable } from './GesturePressable';
import { PANEL_GAP, swipeableRowStyleSheet as styles } from './swipeableRowStyles';

export interface SwipeableRowAction {
  key: string;
  icon: ReactNode;
  label?: string;
  variant?: 'neutral' | 'destructive' | 'primary' | 'info';
  backgroundColor?: string;
  foregroundColor?: string;
  onPress: () => void;
  hidden?: boolean;
}

export interface SwipeableRowProps {
  children?: ReactNode;
  /** A tap on the row. */
  onPress?: () => void;
  /** Uncovered by swiping the row to the left. */
  rightActions?: readonly SwipeableRowAction[];
  /** Uncovered by swiping the row to the right. */
  leftActions?: readonly SwipeableRowAction[];
  haptics?: boolean;
  enabled?: boolean;
  /** Of every button; without it they are as wide as labels or icons need. */
  actionWidth?: number;
  rowStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  testID?: string;
}

const none: readonly SwipeableRowAction[] = [];

/** One width for the buttons of both sides: labels need more room than icons. */
export function getActionWidth(actions: readonly SwipeableRowAction[], wanted?: number): number {
  return wanted || responsiveSize(actions.some(({ label }) => label) ? 88 : 64);
}

/** The panel's width for its buttons, with the gaps around and between them. */
export function getPanelWidth(count: number, actionWidth: number): number {
  return count === 0 ? 0 : count * actionWidth + (count + 1) * PANEL_GAP;
}

/** A list row that a sideways swipe moves off its actions. It stays a row to tap. */
export function SwipeableRow({
  children,
  onPress,
  rightActions = none,
  leftActions = none,
  haptics = true,
  enabled = true,
  actionWidth,
  rowStyle,
  containerStyle,
  testID,
}: SwipeableRowProps) {
  const row = useRef<SwipeableMethods>(null);
  const right = rightActions.filter(({ hidden }) => !hidden);
  const left = leftActions.filter(({ hidden }) => !hidden);
  const width = getActionWidth([...right, ...left], actionWidth);
  const threshold = Math.round(width * 0.55);

  const press = (action: SwipeableRowAction) => {
    if (haptics) impact('medium');
    row.current?.close();
    action.onPress();
  };
  const panelOf = (actions: readonly SwipeableRowAction[], open: () => void) =>
    actions.length === 0
      ? undefined
      : () => (
          <View style={[styles.panel, { width: getPanelWidth(actions.length, width) }]}>
            {actions.map((action) => (
              <GesturePressable
                key={action.key}
                accessibilityRole="button"
                accessibilityLabel={action.label ?? action.key}
                onPress={() => press(action)}
                // Reached by keyboard, a covered button comes into sight.
                onFocus={open}
                testID={testID && `${testID}.${action.key}`}
                style={FILL}
              >
                <ActionFace action={action} />
              </GesturePressable>
            ))}
          </View>
        );

  return (
    <View style={containerStyle}>
      <Swipeable
        ref={row}
        enabled={enabled}
        friction={1.6}
        leftThreshold={threshold}
        rightThreshold={threshold}
        overshootLeft={false}
        overshootRight={false}
        dragOffsetFromLeft={24}
        dragOffsetFromRight={-24}
        onSwipeableOpenStartDrag={ignoreClickAfterDrag}
        onSwipeableCloseStartDrag={ignoreClickAfterDrag}
        renderLeftActions={panelOf(left, () => row.current?.openLeft())}
        renderRightActions={panelOf(right, () => row.current?.openRight())}
        onSwipeableWillOpen={() => {
          if (haptics) selection();
        }}
        testID={testID}
      >
        {onPress ? (
          <GesturePressable accessibilityRole="button" onPress={onPress} style={FULL_WIDTH}>
            <View style={[FULL_WIDTH, rowStyle]}>{children}</View>
          </GesturePressable>
        ) : (
          <View style={[FULL_WIDTH, rowStyle]}>{children}</View>
        )}
      </Swipeable>
    </View>
  );
}

function ActionFace({ action }: { action: SwipeableRowAction }) {
  const { variant = 'neutral', backgroundColor, foregroundColor, icon, label } = action;
  return (
    <View style={[styles.action, styles[variant], backgroundColor !== undefined && { backgroundColor }]}>
      {icon}
      {label ? (
        <Text
          numberOfLines={1}
          style={[
            styles.label,
            styles[`${variant}Label`],
            foregroundColor !== undefined && { color: foregroundColor },
          ]}
        >
          {label}
        </Text>
      ) : null}
    </View>
  );
}

const FILL = { flex: 1 };
const FULL_WIDTH = { width: '100%' } as const;
