import { memo, type ReactNode } from 'react';
import { type ScrollViewProps, type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, {
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { Text, type TextVariant } from '@/ui/text/Text';
import { animatedHeaderScrollViewStyles as styles } from './animatedHeaderScrollViewStyles';
import { BlurredHeaderBackground } from './BlurredHeaderBackground';
import {
  type Collapse,
  DEFAULT_ANIMATED_HEADER_FADE_HEIGHT,
  DEFAULT_ANIMATED_HEADER_HEIGHT,
  DEFAULT_BOTTOM_CONTENT_INSET,
  DEFAULT_COLLAPSED_TITLE_END_OFFSET,
  DEFAULT_COLLAPSED_TITLE_START_OFFSET,
  DEFAULT_HEADER_BLUR_INTENSITY,
  DEFAULT_TOP_CONTENT_INSET,
  getBackgroundOpacity,
  getCompactHeaderStyle,
  getCompactSubtitleStyle,
  getCompactTitleStyle,
  getLargeHeaderOpacity,
  getPullScale,
  isOffsetDue,
  PULL_STRETCH_DISTANCE,
} from './headerMotion';

interface AnimatedHeaderScrollViewProps extends Omit<ScrollViewProps, 'onScroll'> {
  largeTitle?: string;
  subtitle?: string;
  largeHeaderComponent?: ReactNode;
  /** Takes the place of the compact header's title and subtitle. */
  titleComponent?: ReactNode;
  leftComponent?: ReactNode;
  rightComponent?: ReactNode;
  slotMinWidth?: number;
  smallTitleVariant?: TextVariant;
  smallSubtitleVariant?: TextVariant;
  showCollapsedHeader?: boolean;
  /** A "solid" header is always there, with its slots; a blurred one comes as the large title goes. */
  headerStyle?: 'solid' | 'blurred';
  headerHeight?: number;
  collapsedTitleStartOffset?: number;
  collapsedTitleEndOffset?: number;
  topContentInset?: number;
  bottomContentInset?: number;
  containerStyle?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  largeTitleContainerStyle?: StyleProp<ViewStyle>;
  onScrollOffsetChange?: (offset: number) => void;
  /** The travel between two reports. At 0 every scroll event is reported. */
  onScrollOffsetChangeStep?: number;
  fadeLargeHeader?: boolean;
  pullStretch?: boolean;
  pullStretchDistance?: number;
  headerBlurIntensity?: number;
  collapsedHeaderTranslateY?: number;
  smallSubtitleRevealDistance?: number;
  smallSubtitleTranslateY?: number;
}

/** A screen's scrolling body, whose large title gives way to a compact header. It keeps the safe area itself. */
export const AnimatedHeaderScrollView = memo(function AnimatedHeaderScrollView({
  children,
  largeTitle,
  subtitle,
  largeHeaderComponent,
  titleComponent,
  leftComponent,
  rightComponent,
  slotMinWidth = 44,
  smallTitleVariant = 'h3',
  smallSubtitleVariant = 'caption',
  showCollapsedHeader = true,
  headerStyle,
  headerHeight = DEFAULT_ANIMATED_HEADER_HEIGHT,
  collapsedTitleStartOffset = DEFAULT_COLLAPSED_TITLE_START_OFFSET,
  collapsedTitleEndOffset = DEFAULT_COLLAPSED_TITLE_END_OFFSET,
  topContentInset = DEFAULT_TOP_CONTENT_INSET,
  bottomContentInset = DEFAULT_BOTTOM_CONTENT_INSET,
  containerStyle,
  contentStyle,
  contentContainerStyle,
  largeTitleContainerStyle,
  onScrollOffsetChange,
  onScrollOffsetChangeStep = 16,
  fadeLargeHeader = true,
  pullStretch = true,
  pullStretchDistance = PULL_STRETCH_DISTANCE,
  headerBlurIntensity = DEFAULT_HEADER_BLUR_INTENSITY,
  collapsedHeaderTranslateY = -8,
  smallSubtitleRevealDistance = 24,
  smallSubtitleTranslateY = 4,
  style,
  ...scrollView
}: AnimatedHeaderScrollViewProps) {
  const insets = useAppSafeAreaInsets();
  const isSolid = headerStyle === 'solid';
  const start = Math.max(1, collapsedTitleStartOffset);
  const collapse: Collapse = { start, end: Math.max(start + 1, collapsedTitleEndOffset), isSolid };

  const y = useSharedValue(0);
  const lastReported = useSharedValue<number | null>(null);
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    y.set(contentOffset.y);
    if (!onScrollOffsetChange || !isOffsetDue(contentOffset.y, lastReported.get(), onScrollOffsetChangeStep))
      return;
    lastReported.set(contentOffset.y);
    scheduleOnRN(onScrollOffsetChange, contentOffset.y);
  });

  const background = useAnimatedStyle(() => ({ opacity: getBackgroundOpacity(y.get(), collapse) }));
  const compactHeader = useAnimatedStyle(() =>
    getCompactHeaderStyle(y.get(), collapse, collapsedHeaderTranslateY),
  );
  const compactTitle = useAnimatedStyle(() => getCompactTitleStyle(y.get(), collapse));
  const compactSubtitle = useAnimatedStyle(() =>
    getCompactSubtitleStyle(y.get(), collapse, smallSubtitleRevealDistance, smallSubtitleTranslateY),
  );
  const largeHeader = useAnimatedStyle(() => ({
    opacity: fadeLargeHeader ? getLargeHeaderOpacity(y.get(), collapse) : 1,
  }));
  const stretch = useAnimatedStyle(() => ({
    transform: [{ scale: pullStretch ? getPullScale(y.get(), pullStretchDistance) : 1 }],
  }));

  const height = insets.top + responsiveSize(headerHeight);
  // Without a header of ours, the screen's own has taken the top.
  const covered = showCollapsedHeader ? (isSolid ? height : insets.top) : 0;
  const padding = {
    paddingTop: covered + responsiveSize(topContentInset),
    paddingBottom: insets.bottom + responsiveSize(bottomContentInset),
  };
  const fadeHeight = isSolid ? 0 : responsiveSize(DEFAULT_ANIMATED_HEADER_FADE_HEIGHT);
  const slot = { minWidth: responsiveSize(slotMinWidth) };
  return (
    <View style={[styles.container, containerStyle]}>
      {showCollapsedHeader && (
        <>
          <Animated.View style={[styles.background, { height: height + fadeHeight }, background]}>
            {isSolid ? (
              <View style={styles.solidBackground} />
            ) : (
              <BlurredHeaderBackground y={y} collapse={collapse} intensity={headerBlurIntensity} />
            )}
          </Animated.View>
          <Animated.View style={[styles.fixedHeader, { height }, compactHeader]}>
            <View style={[styles.row, isSolid && styles.solidRow]}>
              <View style={[styles.leftSlot, slot]}>{leftComponent}</View>
              <Animated.View style={[styles.texts, compactTitle]}>
                {titleComponent ?? (
                  // It repeats the large title, which is the one that is read out.
                  <View aria-hidden>
                    <Text variant={smallTitleVariant} fontWeight="bold" align="center" numberOfLines={1}>
                      {largeTitle}
                    </Text>
                    {subtitle ? (
                      <Animated.View style={[styles.smallSubtitle, compactSubtitle]}>
                        <Text variant={smallSubtitleVariant} align="center" numberOfLines={1}>
                          {subtitle}
                        </Text>
                      </Animated.View>
                    ) : null}
                  </View>
                )}
              </Animated.View>
              <View style={[styles.rightSlot, slot]}>{rightComponent}</View>
            </View>
          </Animated.View>
        </>
      )}
      <View style={styles.scroll}>
        <Animated.ScrollView
          scrollEventThrottle={16}
          {...scrollView}
          onScroll={onScroll}
          style={style}
          contentContainerStyle={[padding, contentContainerStyle]}
        >
          {largeTitle || subtitle || largeHeaderComponent ? (
            <Animated.View style={largeHeader}>
              <View style={[styles.largeTitleBlock, largeTitleContainerStyle]}>
                {largeTitle ? (
                  <Animated.View style={[styles.scaleAnchor, stretch]}>
                    <Text variant="display" accessibilityRole="header">
                      {largeTitle}
                    </Text>
                  </Animated.View>
                ) : null}
                {subtitle ? (
                  <Text variant="bodySmall" color="secondary" style={styles.largeSubtitle}>
                    {subtitle}
                  </Text>
                ) : null}
                {largeHeaderComponent}
              </View>
            </Animated.View>
          ) : null}
          <View style={[styles.content, contentStyle]}>{children}</View>
        </Animated.ScrollView>
      </View>
    </View>
  );
});
