import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import { GlassIconButton, type GlassIconButtonProps } from '@/ui/controls/glass/GlassIconButton';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { getHeroCollapse } from './heroCollapse';
import { type HeaderIdentity, IdentityBlock } from './IdentityBlock';
import { type HeaderMetric, MetricChip } from './MetricChip';
import { smoothScreenHeaderStyles as styles } from './smoothScreenHeaderStyles';
import { TitleCluster, type TitleClusterProps } from './TitleCluster';

export interface SmoothHeaderAction extends GlassIconButtonProps {
  id: string;
}

export interface SmoothScreenHeaderProps extends TitleClusterProps {
  /** "identity": who, and actions. "title": back, title, actions. "detail": a title between two slots. */
  mode?: 'identity' | 'title' | 'detail';
  surface?: 'transparent' | 'plain' | 'surface' | 'elevated';
  bordered?: boolean;
  style?: StyleProp<ViewStyle>;
  rowStyle?: StyleProp<ViewStyle>;
  /** In title mode. */
  titleAlign?: 'left' | 'center';
  identity?: HeaderIdentity;
  actions?: readonly SmoothHeaderAction[];
  /** "plain" draws the glyphs without their glass. */
  actionVariant?: 'glass' | 'plain';
  backButton?: { onPress: () => void; accessibilityLabel?: string };
  leftSlot?: ReactNode;
  rightSlot?: ReactNode;
  metrics?: readonly HeaderMetric[];
  hero?: ReactNode;
  collapseHero?: boolean;
  /** From 0, where the hero stands, to 1, where it is gone. */
  collapseProgress?: SharedValue<number>;
  collapseDistance?: number;
  /** When it is known, a collapsing hero gives up its room as well. */
  heroHeight?: number;
  tabs?: ReactNode;
  tabsPlacement?: 'inset' | 'fullBleed';
  bottomSlot?: ReactNode;
}

/** The header of most screens. It stands first in their `ScreenWrapper`. */
export function SmoothScreenHeader(props: SmoothScreenHeaderProps) {
  const { surface = 'transparent', bordered, style, metrics, hero, tabs, bottomSlot, testID } = props;
  return (
    <View style={[styles.header, styles[surface], bordered && styles.bordered, style]} testID={testID}>
      <MainRow {...props} />
      {metrics?.length ? (
        <View style={styles.metrics}>
          {metrics.map((metric) => (
            <MetricChip key={metric.id} metric={metric} />
          ))}
        </View>
      ) : null}
      {hero ? <Hero {...props} /> : null}
      {tabs ? (
        <View style={[styles.tabs, props.tabsPlacement === 'fullBleed' && styles.tabsFullBleed]}>{tabs}</View>
      ) : null}
      {bottomSlot ? <View style={styles.bottomSlot}>{bottomSlot}</View> : null}
    </View>
  );
}

function MainRow(props: SmoothScreenHeaderProps) {
  const { mode = 'title', titleAlign, identity, backButton, leftSlot, actions, rightSlot, testID } = props;
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isCentered = mode === 'detail' || (mode === 'title' && titleAlign !== 'left');
  // A long title must leave each side the room of the fuller one.
  const controls = Math.max(1, (actions?.length ?? 0) + (rightSlot ? 1 : 0));
  const side = { minWidth: responsiveSize(48 * controls - 6) };
  const left = (
    <>
      {backButton && (
        <GlassIconButton
          icon="chevron-back"
          sf="chevron.left"
          size={38}
          iconColor={colors.typography}
          accessibilityLabel={backButton.accessibilityLabel ?? t('common.back', 'Back')}
          onPress={() => backButton.onPress()}
          testID={testID && `${testID}.back`}
        />
      )}
      {leftSlot}
    </>
  );
  return (
    <View style={[styles.row, props.rowStyle]}>
      {isCentered ? (
        <>
          <View style={[styles.side, styles.sideLeading, side]}>{left}</View>
          <View style={styles.center}>
            <TitleCluster {...props} centered />
          </View>
        </>
      ) : (
        <View style={styles.leading}>
          {left}
          {mode === 'title' && <TitleCluster {...props} />}
          {mode === 'identity' && identity && <IdentityBlock identity={identity} testID={testID} />}
        </View>
      )}
      <View style={[styles.trailing, isCentered && styles.side, isCentered && side]}>
        {rightSlot}
        {actions?.map(({ id, ...action }) => (
          <GlassIconButton
            key={id}
            iconColor={action.disabled ? undefined : colors.typography}
            hitSlop={ACTION_SLOP}
            {...action}
            style={[props.actionVariant === 'plain' && styles.plainAction, action.style]}
          />
        ))}
      </View>
    </View>
  );
}

/** Neighbours must not take each other's touches. */
const ACTION_SLOP = { top: 8, bottom: 8, left: 4, right: 4 };

function Hero({
  hero,
  collapseHero,
  collapseProgress,
  collapseDistance = 24,
  heroHeight,
}: SmoothScreenHeaderProps) {
  const progress = collapseHero ? collapseProgress : undefined;
  const distance = responsiveSize(collapseDistance);
  const collapse = useAnimatedStyle(() => getHeroCollapse(progress?.get() ?? 0, distance, heroHeight));
  return (
    <Animated.View style={collapse}>
      <View style={styles.hero}>{hero}</View>
    </Animated.View>
  );
}
