import {
  Children,
  type CSSProperties,
  isValidElement,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { I18nManager, View } from 'react-native';
import type { PagerHandle, PagerViewProps } from './pagerProps';

/** A page counts as reached a little before its last point: browsers end a scroll on fractions of one. */
const REACHED = 0.02;

/** The phone's pager as a strip that the browser scrolls and snaps by itself. */
export function PagerView({
  children,
  initialPage = 0,
  scrollEnabled = true,
  onPageScroll,
  onPageSelected,
  onPageScrollStateChanged,
  style,
  testID,
  ref,
}: PagerViewProps) {
  const strip = useRef<HTMLDivElement>(null);
  const [selected, setSelected] = useState(initialPage);
  /** The same at once, for scroll events that come before the next drawing. */
  const latest = useRef(initialPage);
  /** Where the pager was sent. The pages that it passes on its way are not selected. */
  const target = useRef<number | null>(null);
  const isMoving = useRef(false);

  const select = (position: number) => {
    if (latest.current === position) return;
    latest.current = position;
    setSelected(position);
    onPageSelected?.(eventOf({ position }));
  };
  const tellState = (pageScrollState: 'idle' | 'dragging' | 'settling') => {
    const moves = pageScrollState !== 'idle';
    if (isMoving.current === moves) return;
    isMoving.current = moves;
    onPageScrollStateChanged?.(eventOf({ pageScrollState }));
  };
  const scrollTo = (position: number, behavior: 'smooth' | 'instant') => {
    const { current } = strip;
    if (!current) return;
    const left = position * current.clientWidth;
    current.scrollTo({ left: I18nManager.isRTL ? -left : left, behavior });
  };
  useImperativeHandle(
    ref,
    (): PagerHandle => ({
      setPage(position) {
        target.current = position;
        scrollTo(position, 'smooth');
        select(position);
      },
      setPageWithoutAnimation(position) {
        target.current = null;
        latest.current = position;
        setSelected(position);
        scrollTo(position, 'instant');
        onPageSelected?.(eventOf({ position }));
      },
    }),
  );
  const start = useEffectEvent(() => scrollTo(initialPage, 'instant'));
  useLayoutEffect(() => start(), []);

  const follow = () => {
    const { scrollLeft = 0, clientWidth = 0 } = strip.current ?? {};
    if (clientWidth === 0) return;
    const place = Math.abs(scrollLeft) / clientWidth;
    const nearest = Math.round(place);
    const isThere = Math.abs(place - nearest) < REACHED;
    tellState(isThere ? 'idle' : target.current === null ? 'dragging' : 'settling');
    const position = Math.floor(place);
    onPageScroll?.(eventOf({ position, offset: place - position }));
    if (!isThere) return;
    if (target.current === nearest) target.current = null;
    if (target.current === null) select(nearest);
  };
  /** A finger or a wheel takes over from where the pager was sent. */
  const takeOver = () => {
    target.current = null;
  };
  return (
    <View style={style} testID={testID}>
      <div
        ref={strip}
        onScroll={(event) => event.target === strip.current && follow()}
        onTouchStart={takeOver}
        onWheel={({ deltaX }) => deltaX !== 0 && takeOver()}
        style={scrollEnabled ? STRIP : STILL_STRIP}
      >
        {Children.toArray(children).map((page, position) => (
          // Out of reach for the keyboard as well, whose focus would scroll the pager.
          <div key={isValidElement(page) ? page.key : position} inert={position !== selected} style={PAGE}>
            {page}
          </div>
        ))}
      </div>
    </View>
  );
}

// biome-ignore lint/suspicious/noExplicitAny: Only what the native event carries is promised.
const eventOf = (nativeEvent: object): any => ({ nativeEvent });

const STRIP: CSSProperties = {
  flex: 1,
  display: 'flex',
  minHeight: 0,
  overflowX: 'auto',
  overflowY: 'hidden',
  scrollSnapType: 'x mandatory',
  // A swipe beyond the last page must not leave the screen.
  overscrollBehaviorX: 'contain',
  scrollbarWidth: 'none',
};
const STILL_STRIP: CSSProperties = { ...STRIP, overflowX: 'hidden' };
const PAGE: CSSProperties = {
  flex: '0 0 100%',
  display: 'flex',
  flexDirection: 'column',
  minWidth: 0,
  scrollSnapAlign: 'start',
  scrollSnapStop: 'always',
};
