import { render, renderHook, screen } from '@testing-library/react';
import { HeaderHeightContext } from 'expo-router/react-navigation';
import type { ReactNode } from 'react';
import { type EdgeInsets, initialWindowMetrics, SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { getResponsiveLayout } from './responsiveLayout';
import { ScreenWrapper } from './ScreenWrapper';
import { getBottomSafeArea, useAppSafeAreaInsets } from './safeArea';

const none: EdgeInsets = { top: 0, right: 0, bottom: 0, left: 0 };

/** The device as it was measured at the start; each test sets its insets. */
jest.mock('react-native-safe-area-context', () => ({
  ...jest.requireActual('react-native-safe-area-context'),
  initialWindowMetrics: {
    frame: { x: 0, y: 0, width: 390, height: 844 },
    insets: { top: 0, right: 0, bottom: 0, left: 0 },
  },
}));
const measureAtStart = (insets: Partial<EdgeInsets>) =>
  Object.assign(initialWindowMetrics?.insets ?? {}, none, insets);

const within =
  (live: EdgeInsets) =>
  ({ children }: { children: ReactNode }) => (
    <SafeAreaInsetsContext value={live}>{children}</SafeAreaInsetsContext>
  );
const insetsOf = (live: Partial<EdgeInsets>, minimum?: number) =>
  renderHook(() => useAppSafeAreaInsets(minimum), { wrapper: within({ ...none, ...live }) }).result.current;

afterEach(() => measureAtStart({}));

describe('safe area', () => {
  it('takes the insets of the start until there are live ones, and never a smaller bottom', () => {
    expect(insetsOf({}, 16)).toEqual({ ...none, bottom: 16 });
    measureAtStart({ top: 47, bottom: 34 });
    expect(insetsOf({})).toEqual({ ...none, top: 47, bottom: 34 });
    expect(insetsOf({ top: 24, bottom: 10 })).toEqual({ ...none, top: 24, bottom: 34 });
    expect(getBottomSafeArea(undefined, 40)).toBe(40);
  });
});

describe('ScreenWrapper', () => {
  const paddings = (element: HTMLElement) =>
    ['paddingTop', 'paddingBottom', 'paddingLeft'].map((side) =>
      element.style.getPropertyValue(hyphenate(side)),
    );
  const hyphenate = (name: string) => name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

  it('keeps the named edges free and starts below a native header', () => {
    render(
      <HeaderHeightContext value={64}>
        <ScreenWrapper testID="a" safeAreaEdges={['bottom']} style={{ paddingLeft: 9 }} />
        <ScreenWrapper testID="b" nativeHeader />
        <ScreenWrapper testID="c" nativeHeader useSafeArea={false} style={{ paddingLeft: 9 }} />
      </HeaderHeightContext>,
      { wrapper: within({ top: 24, right: 0, bottom: 20, left: 0 }) },
    );
    expect(paddings(screen.getByTestId('a'))).toEqual(['0px', '20px', '0px']);
    expect(paddings(screen.getByTestId('b'))).toEqual(['64px', '20px', '0px']);
    expect(paddings(screen.getByTestId('c'))).toEqual(['64px', '', '9px']);
  });

  it('draws its light only with an atmosphere', () => {
    render(
      <>
        <ScreenWrapper testID="lit" />
        <ScreenWrapper testID="plain" atmosphere={false} />
      </>,
      { wrapper: within(none) },
    );
    expect(screen.getByTestId('lit.atmosphere')).toBeInTheDocument();
    expect(screen.queryByTestId('plain.atmosphere')).toBeNull();
  });
});

describe('getResponsiveLayout', () => {
  it.each([
    [375, 667, 'narrow', 'compact', true, 0.85],
    [390, 844, 'regular', 'regular', false, 1],
    [360, 800, 'narrow', 'compact', false, 0.85],
    [800, 1280, 'expanded', 'regular', false, 1],
    [915, 412, 'regular', 'compact', true, 1],
    [600, 700, 'expanded', 'short', true, 1],
    [412, 760, 'regular', 'regular', false, 1],
  ])('%i × %i', (width, height, widthClass, heightClass, isShort, scale) => {
    expect(getResponsiveLayout(width, height)).toMatchObject({ widthClass, heightClass, isShort, scale });
  });
});
