import { type ComponentRef, type ReactNode, useEffect, useRef, useState } from 'react';
import { I18nManager, ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import type { SharedValue } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { scheduleOnRN } from 'react-native-worklets';
import { lettingPageScroll } from '@/ui/gestures/pageScroll';
import { haptics } from '@/ui/haptics';
import { PagerTabIndicator, type TabCellLayout } from './PagerTabs';
import { SectionTab, type SectionTabItem } from './SectionTab';
import { readTabSwipe } from './tabSwipe';

export type { SectionTabItem };

export interface SectionTabsProps {
  items: readonly SectionTabItem[];
  activeKey: string;
  /** Receives the key of a newly chosen tab. */
  onChange: (key: string) => void;
  /** "pill" and "filter" are chips, everything else is text. */
  variant?: 'underline' | 'pill' | 'filter';
  size?: 'regular' | 'compact';
  /** False for a few fixed sections, which share the strip's width. */
  scrollable?: boolean;
  /** The underline of text tabs. */
  showIndicator?: boolean;
  /** A swipe across the strip changes the tab. Only without scrolling unless said otherwise. */
  swipeEnabled?: boolean;
  hapticFeedback?: boolean;
  /** The position of the pager that the strip belongs to: the strip follows it while it moves. */
  pagerPosition?: SharedValue<number>;
  accessibilityLabel?: string;
  testID?: string;
  containerStyle?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
}

/** A strip of sections to choose from, as text with an underline or as chips. */
export function SectionTabs({
  items,
  activeKey,
  onChange,
  variant = 'underline',
  size = 'regular',
  scrollable = true,
  showIndicator = true,
  swipeEnabled = !scrollable,
  hapticFeedback = true,
  pagerPosition,
  accessibilityLabel,
  testID = 'section-tabs',
  containerStyle,
  contentContainerStyle,
}: SectionTabsProps) {
  const { colors } = useUnistyles().theme;
  const [cells, setCells] = useState<Partial<Record<string, TabCellLayout>>>({});
  const isPill = variant !== 'underline';
  const hasPagerIndicator = pagerPosition !== undefined && showIndicator && !isPill;

  const choose = (item: SectionTabItem | undefined) => {
    if (!item || item.disabled || item.key === activeKey) return;
    if (hapticFeedback) haptics.select();
    onChange(item.key);
  };
  const changeByDirection = (direction: -1 | 1) => {
    const open = items.filter((item) => !item.disabled || item.key === activeKey);
    choose(open[open.findIndex((item) => item.key === activeKey) + direction]);
  };

  const tabs = (
    <>
      {items.map((item, index) => (
        <View
          key={item.key}
          onLayout={({ nativeEvent: { layout } }) =>
            setCells((known) => ({ ...known, [item.key]: { x: layout.x, width: layout.width } }))
          }
          style={!scrollable && styles.equalCell}
        >
          <SectionTab
            item={item}
            index={index}
            isSelected={item.key === activeKey}
            isPill={isPill}
            isCompact={size === 'compact'}
            isEqualWidth={!scrollable}
            hasIndicator={showIndicator}
            pagerPosition={pagerPosition}
            onPress={() => choose(item)}
            testID={item.testID ?? `${testID}.${item.key}`}
          />
        </View>
      ))}
      {hasPagerIndicator && (
        <PagerTabIndicator
          position={pagerPosition}
          layouts={items.map((item) => cells[item.key])}
          color={colors.primary}
          testID={`${testID}.indicator`}
        />
      )}
    </>
  );
  const content = [styles.content, isPill ? styles.pills : scrollable && styles.texts, contentContainerStyle];
  return (
    <SwipeArea isEnabled={swipeEnabled} onSwipe={changeByDirection}>
      <View
        accessibilityRole="tablist"
        accessibilityLabel={accessibilityLabel}
        testID={testID}
        style={[styles.container, containerStyle]}
      >
        {scrollable ? (
          <ScrollingStrip activeCell={cells[activeKey]} contentStyle={content}>
            {tabs}
          </ScrollingStrip>
        ) : (
          <View style={content}>{tabs}</View>
        )}
      </View>
    </SwipeArea>
  );
}

/** Keeps the selected tab in sight. */
function ScrollingStrip({
  activeCell,
  contentStyle,
  children,
}: {
  activeCell?: TabCellLayout;
  contentStyle: StyleProp<ViewStyle>;
  children: ReactNode;
}) {
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null);
  const width = useRef(0);
  const start = activeCell && activeCell.x + activeCell.width / 2;
  useEffect(() => {
    if (start === undefined || width.current === 0) return;
    scroll.current?.scrollTo({ x: Math.max(0, start - width.current / 2), animated: true });
  }, [start]);
  return (
    <ScrollView
      ref={scroll}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => {
        width.current = nativeEvent.layout.width;
      }}
      contentContainerStyle={contentStyle}
    >
      {children}
    </ScrollView>
  );
}

function SwipeArea({
  isEnabled,
  onSwipe,
  children,
}: {
  isEnabled: boolean;
  onSwipe: (direction: -1 | 1) => void;
  children: ReactNode;
}) {
  const [viewportWidth, setViewportWidth] = useState(0);
  const isRtl = I18nManager.isRTL;
  const pan = usePanGesture(
    lettingPageScroll({
      enabled: isEnabled,
      activeOffsetX: [-12, 12],
      failOffsetY: [-12, 12],
      onDeactivate: (event) => {
        'worklet';
        const direction = event.canceled ? 0 : readTabSwipe(event, viewportWidth, isRtl);
        if (direction !== 0) scheduleOnRN(onSwipe, direction);
      },
    }),
  );
  if (!isEnabled) return children;
  return (
    <GestureDetector gesture={pan} touchAction="pan-y">
      <View onLayout={({ nativeEvent }) => setViewportWidth(nativeEvent.layout.width)}>{children}</View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create((theme) => ({
  container: { width: '100%' },
  content: { flexDirection: 'row', alignItems: 'center' },
  pills: { gap: theme.spacing.sm },
  texts: { gap: theme.spacing.lg },
  equalCell: { flex: 1, flexBasis: 0 },
}));
