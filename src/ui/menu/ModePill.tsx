import { useEffect, useRef } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { showErrorToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { late, useOptionalLate } from '@/ui/late';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import type { MenuAction, MenuHandle } from './menuActions';

const lateMenu = late(() => import('./MenuView'), 'MenuView');

const SAVED = 'saved';

/** Whoever has waited longer for the menu is doing something else by now. */
const LONGEST_WAIT_MS = 3000;

export interface ModePillProps<Mode extends string> {
  /** The name of what is on screen. */
  label: string | undefined;
  modes: readonly { id: Mode; title: string }[];
  activeMode: Mode | null;
  /** Hears of another mode only. */
  onSelect: ((mode: Mode) => void) | null;
  /** Without it the menu does not offer what was saved. */
  onSavedPress?: () => void;
  savedCount?: number;
  showDot?: boolean;
  testID: string;
  /** False while something more urgent loads: the menu then waits. */
  loadsMenu?: boolean;
}

/** Names what a screen shows, and opens the menu that changes it. */
export function ModePill<Mode extends string>({
  label: name,
  modes,
  activeMode,
  onSelect,
  onSavedPress,
  savedCount = 0,
  showDot = false,
  testID,
  loadsMenu = true,
}: ModePillProps<Mode>) {
  const { t } = useTranslation();
  const { fontScale } = useAppDimensions();
  const Menu = useOptionalLate(lateMenu, loadsMenu);
  const menu = useRef<MenuHandle>(null);
  const pressedAt = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    // An iPhone's menu can't be opened from code.
    if (Menu && Date.now() - pressedAt.current < LONGEST_WAIT_MS) menu.current?.show?.();
  }, [Menu]);
  const label = name ?? t('prediction.discovery.home.navigation.browse', 'Browse');
  if (!Menu) {
    const load = () => {
      pressedAt.current = Date.now();
      // It may have failed to load.
      lateMenu
        .load()
        .catch(() => showErrorToast(t('common.openFailed', 'That didn’t open. Check your connection.')));
    };
    return <Trigger {...{ label, showDot, testID }} onPress={load} />;
  }

  const actions: MenuAction[] = modes.map(({ id, title }) => ({
    id,
    title,
    state: id === activeMode ? 'on' : 'off',
  }));
  if (onSavedPress) {
    const saved = t('prediction.watchlist.title', 'Watchlist');
    const title = savedCount > 0 ? `${saved} (${savedCount})` : saved;
    actions.push({ id: SAVED, title, image: 'bookmark', state: 'off' });
  }
  const choose = (id: string) => {
    if (id === SAVED) onSavedPress?.();
    const mode = modes.find((one) => one.id === id);
    if (!mode || id === activeMode) return;
    haptics.select();
    onSelect?.(mode.id);
  };
  return (
    <Menu
      ref={menu}
      // The platform's menu keeps the size it was built with.
      key={`${fontScale} ${label}`}
      title={t('prediction.discovery.home.navigation.modeMenuTitle', 'Show')}
      actions={actions}
      onPressAction={({ nativeEvent }) => choose(nativeEvent.event)}
      style={styles.menu}
      testID={testID}
    >
      <Trigger {...{ label, showDot, testID }} />
    </Menu>
  );
}

interface TriggerProps {
  label: string;
  showDot: boolean;
  testID: string;
  /** Only while there is no menu, which takes the presses itself. */
  onPress?: () => void;
}

function Trigger({ label, showDot, testID, onPress }: TriggerProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const Frame = onPress ? Pressable : View;
  return (
    <Frame
      accessible
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={`${label}, ${t('prediction.discovery.home.navigation.changeMode', 'Change feed')}`}
      accessibilityState={{ expanded: false }}
      style={styles.trigger}
      testID={`${testID}.trigger`}
    >
      <View style={styles.pill}>
        {showDot && <View style={styles.dot} testID={`${testID}.dot`} />}
        <Text variant="bodySmall" fontWeight="bold" numberOfLines={1} style={styles.label}>
          {label}
        </Text>
        <NativeIcon
          name="chevron-down"
          sf="chevron.down"
          size={responsiveSize(12)}
          color={colors.secondaryText}
        />
      </View>
    </Frame>
  );
}

const styles = StyleSheet.create((theme) => ({
  menu: { flexShrink: 1, maxWidth: '100%' },
  trigger: {
    flexShrink: 1,
    maxWidth: '100%',
    minHeight: theme.layout.controlMinHeight,
    justifyContent: 'center',
    alignItems: 'flex-start',
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    maxWidth: '100%',
    minHeight: responsiveSize(34),
    paddingHorizontal: theme.spacing.md,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.raised,
  },
  dot: {
    width: responsiveSize(6),
    height: responsiveSize(6),
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
  label: { flexShrink: 1 },
}));
