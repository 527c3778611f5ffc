import { useEffect, useEffectEvent, useId } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useOpenPositions } from '@/features/positions/rail/useOpenPositions';
import { useRegisterGlobalBottomObstruction } from '@/frame/docks/bottomObstruction';
import {
  getMarketDockHeight,
  MARKET_DOCK_BOTTOM_GAP,
  MARKET_DOCK_CAPSULE_HEIGHT,
} from '@/frame/docks/dockMetrics';
import { openPositions } from '@/frame/openPositions';
import { useGlobalTabBarChromeHidden, useGlobalTabBarMotionState } from '@/frame/tabs/tabBarMotion';
import { touchThrough } from '@/ui/gestures/touchThrough';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { useDockAccountLabels } from './account/accountLabels';
import { DockAccountSegment, DockBalanceSegment } from './account/DockSegments';
import { type PredictionDockAccount, usePredictionDockAccount } from './account/usePredictionDockAccount';
import { ComboTray } from './combo/ComboTray';
import { DockText } from './DockText';
import { useDockCombo } from './dockSources';
import { DockMiddleButton, DockMiddleSlot } from './middle/DockMiddleSlot';
import { selectDockMiddle } from './middle/dockSelectors';

interface MarketDockPlace {
  /** From the screen's lower edge. */
  bottom: number;
  /** Its key among the surfaces that cover the lower edge. Without one it makes its own. */
  obstructionOwner?: string;
  /** "none" leaves the middle empty. */
  positions?: 'polymarket' | 'none';
  visible?: boolean;
  /** For the padding of the screen's list. It is 0 while the dock is not visible, and never called for a guest. */
  onHeightChange?: (height: number) => void;
}

/**
 * The dock of a screen above the tabs. To make it slide away as the list scrolls, put both into a
 * `GlobalTabBarMotionProvider` of the screen's own and give the list `useGlobalTabBarMinimizeOnScroll()`.
 */
export function MarketDockHost({
  analyticsSection,
  ...place
}: MarketDockPlace & { analyticsSection: string }) {
  const { isGuest, ...account } = usePredictionDockAccount(analyticsSection, place.visible ?? true);
  return isGuest ? null : <MarketDock {...account} {...place} />;
}

type MarketDockProps = MarketDockPlace & Omit<PredictionDockAccount, 'isGuest'>;

const SLIDE = 72;
const WIDE_PHONE = 400;
/** "$1,234.50" still leaves room for a name. */
const LONG_BALANCE = 9;

export function MarketDock(props: MarketDockProps) {
  const { activeAccount, bottom, obstructionOwner, positions = 'polymarket', visible = true } = props;
  const { accent } = useUnistyles().theme.semanticColors;
  const { width, fontScale } = useAppDimensions();
  // Half a name says nothing, and the person's own account has its mark.
  const isTight = width < WIDE_PHONE && (fontScale > 1 || props.balanceLabel.length > LONG_BALANCE);
  const labels = useDockAccountLabels(activeAccount);
  const combo = useDockCombo(visible);
  const needsReimport = activeAccount !== null && props.accountCapability === 'reimport_required';

  const height = visible ? getMarketDockHeight(combo !== null) : 0;
  const reportHeight = useEffectEvent((current: number) => props.onHeightChange?.(current));
  useEffect(() => reportHeight(height), [height]);

  const isAway = useGlobalTabBarChromeHidden(visible);
  const ownKey = useId();
  useRegisterGlobalBottomObstruction({
    owner: obstructionOwner ?? ownKey,
    enabled: visible && !isAway,
    height,
    gap: responsiveSize(MARKET_DOCK_BOTTOM_GAP),
  });

  const { target, progress } = useGlobalTabBarMotionState();
  const isStill = useReducedMotionPreference();
  const motion = useAnimatedStyle(() => {
    const away = isStill ? target.get() : progress.get();
    return { opacity: 1 - away, transform: [{ translateY: isStill ? 0 : SLIDE * away }] };
  });

  if (!visible) return null;
  return (
    <Animated.View style={[styles.host, { bottom }, motion]} aria-hidden={isAway} testID="prediction.dock">
      <View style={styles.touches(!isAway)}>
        {combo && <ComboTray model={combo.model} onPress={combo.onPress} />}
        <View style={styles.capsule}>
          <DockAccountSegment
            {...labels}
            usesLinkedAccount={activeAccount !== null}
            needsAttention={props.needsAuthorization || needsReimport}
            markOnly={activeAccount === null && isTight}
            markSize={32}
            markColor={accent.action}
            onPress={props.onAccountPress}
            testID="prediction.dock.account"
          />
          <View style={styles.divider} />
          <PositionsSegment enabled={positions === 'polymarket'} />
          <DockBalanceSegment
            balanceLabel={props.balanceLabel}
            usesLinkedAccount={activeAccount !== null}
            needsReimport={needsReimport}
            onFundsPress={needsReimport ? props.onRecoveryPress : props.onFundsPress}
            testID="prediction.dock"
          />
        </View>
      </View>
    </Animated.View>
  );
}

/** Apart from the rest, which a change of price need not draw again. */
function PositionsSegment({ enabled }: { enabled: boolean }) {
  const { t } = useTranslation();
  const { query, positions, pnl } = useOpenPositions(enabled);
  const candidates = { combo: null, live: null, round: null };
  const middle = selectDockMiddle({ ...candidates, positionsCount: positions.length, positionsPnl: pnl });
  const open = () => {
    haptics.select();
    openPositions();
  };
  // "No positions" is said only once that is known.
  if (middle.kind !== 'empty' || !query.data) {
    return <DockMiddleSlot middle={middle} onMiddlePress={open} testID="prediction.dock.positions" />;
  }
  return (
    <DockMiddleButton onPress={open} testID="prediction.dock.positions">
      <DockText color="tertiary" fontWeight="medium">
        {t('dock.noPositions', 'No positions')}
      </DockText>
    </DockMiddleButton>
  );
}

const styles = StyleSheet.create(({ spacing, semanticColors: { surface, separator } }) => ({
  host: {
    position: 'absolute',
    left: responsiveSize(20),
    right: responsiveSize(20),
    zIndex: 40,
    ...touchThrough,
  },
  touches: (areTaken: boolean) => ({ pointerEvents: areTaken ? 'auto' : 'none' }),
  capsule: {
    height: responsiveSize(MARKET_DOCK_CAPSULE_HEIGHT),
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: spacing.md,
    borderRadius: responsiveSize(MARKET_DOCK_CAPSULE_HEIGHT / 2),
    borderCurve: 'continuous',
    borderWidth: 1,
    borderColor: separator.subtle,
    backgroundColor: surface.group,
  },
  divider: { width: 1, height: responsiveSize(24), backgroundColor: separator.subtle },
}));
