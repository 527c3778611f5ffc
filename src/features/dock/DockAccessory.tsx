import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { DOCK_ACCESSORY_HEIGHT } from '@/frame/docks/dockMetrics';
import type { GlobalDockValue } from '@/frame/docks/globalDock';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { DockAccountSegment, DockBalanceSegment } from './account/DockSegments';
import { DockMiddleSlot } from './middle/DockMiddleSlot';

export interface DockAccessoryProps extends GlobalDockValue {
  /** "inline" while the tab bar is small. */
  placement: 'regular' | 'inline';
  /** "system" stands in the platform's own slot, which has a surface already. */
  surface: 'system' | 'glass';
}

/** The capsule above the tab bar: account, what matters most right now, cash. */
export function DockAccessory({ placement, surface, ...dock }: DockAccessoryProps) {
  const { colors } = useUnistyles().theme;
  const isInline = placement === 'inline';
  const { kind } = dock.middle;
  return (
    <View style={[styles.capsule, surface === 'glass' && styles.shadow]} testID="global.dock">
      {surface === 'glass' && (
        <GlassSurface
          fallbackColor={colors.container}
          reduceTransparencyFallbackColor={colors.container}
          style={styles.glass}
        />
      )}
      <View style={[styles.row, isInline && styles.inlineRow]}>
        <DockAccountSegment
          {...dock}
          needsAttention={dock.needsAuthorization || dock.needsReimport}
          // Beside figures, a narrow dock has room for no more than the name's first letter.
          markOnly={kind === 'live' || kind === 'round' || (isInline && kind !== 'empty')}
          markSize={isInline ? 26 : 30}
          markColor={colors.brandLime}
          onPress={dock.onAccountPress}
          testID="global.dock.account"
        />
        {kind !== 'empty' && <View style={styles.divider} />}
        <DockMiddleSlot {...dock} testID="global.dock.middle" />
        <DockBalanceSegment {...dock} testID="global.dock" />
      </View>
    </View>
  );
}

const HEIGHT = responsiveSize(DOCK_ACCESSORY_HEIGHT);
const rounded = { borderRadius: HEIGHT / 2, borderCurve: 'continuous' } as const;

const styles = StyleSheet.create(({ colors, semanticColors }) => ({
  capsule: { ...rounded, height: HEIGHT, pointerEvents: 'auto' },
  shadow: {
    shadowColor: colors.shadow,
    shadowOffset: { width: 0, height: 8 },
    shadowOpacity: 0.18,
    shadowRadius: 16,
    elevation: 12,
  },
  glass: {
    ...rounded,
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.glassBorder,
  },
  row: {
    flex: 1,
    minHeight: HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: responsiveSize(8),
    paddingRight: responsiveSize(8),
  },
  inlineRow: { paddingLeft: responsiveSize(6), paddingRight: responsiveSize(14) },
  divider: {
    width: StyleSheet.hairlineWidth,
    height: responsiveSize(22),
    backgroundColor: semanticColors.separator.strong,
  },
}));
