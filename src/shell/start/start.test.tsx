import { act, renderHook, screen, waitFor } from '@testing-library/react';
import { loadAsync } from 'expo-font';
import { renderSettled } from '@/ui/controls/renderSettled';
import { AnimatedSplash } from './AnimatedSplash';
import { NuvraApertureLoader } from './NuvraApertureLoader';
import { GHOST_OPACITY, SPLASH_TIMELINE, splashLook } from './splashMotion';
import { markAppReady } from './splashStore';
import { useCriticalAssetsLoaded } from './useCriticalAssetsLoaded';

jest.mock('expo-font', () => ({
  ...jest.requireActual('expo-font'),
  isLoaded: () => false,
  loadAsync: jest.fn(async () => undefined),
}));

describe('useCriticalAssetsLoaded', () => {
  it('waits for all ten faces, and not for one that cannot be loaded', async () => {
    let finish = () => {};
    jest
      .mocked(loadAsync)
      .mockRejectedValueOnce(new Error('damaged file'))
      .mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
    const { result } = renderHook(() => useCriticalAssetsLoaded());
    await act(async () => undefined);
    expect(loadAsync).toHaveBeenCalledTimes(10);
    expect(result.current).toBe(false);
    finish();
    await waitFor(() => expect(result.current).toBe(true));
  });
});

describe('the splash', () => {
  const T = SPLASH_TIMELINE;
  const at = (progress: number, more = {}) =>
    splashLook({ progress, pulse: 0, exit: 0, dim: 1, isDark: false, ...more });

  it('starts and ends as the still mark, and passes through its ghost', () => {
    expect(at(0)).toEqual({ ghost: 1, scale: 1, trace: 0, lights: 0, glow: 0 });
    expect(at(T.drainEnd).ghost).toBeCloseTo(GHOST_OPACITY);
    expect(at(T.drainEnd)).toMatchObject({ scale: 0.955, lights: 1 });
    const end = at(T.total);
    expect(end.ghost).toBe(1);
    expect(end.scale).toBeCloseTo(1);
    expect(end.lights).toBe(0);
    expect(end.glow).toBeCloseTo(0.14);
  });

  it('stays until the app is ready, and is then gone for good', async () => {
    await renderSettled(<AnimatedSplash />);
    await act(() => new Promise((resolve) => setTimeout(resolve, SPLASH_TIMELINE.total + 400)));
    expect(screen.getByTestId('app.splash')).toBeInTheDocument();
    act(markAppReady);
    await waitFor(() => expect(screen.queryByTestId('app.splash')).toBeNull(), { timeout: 2000 });
  });

  it('keeps the lights in the dark theme, breathes, and leaves no glow behind', () => {
    expect([0, T.drainEnd, T.total].map((progress) => at(progress, { isDark: true }).lights)).toEqual([
      1, 1, 1,
    ]);
    expect(at(T.total, { pulse: 1 }).glow).toBeCloseTo(0.34);
    expect(at(T.total, { exit: 1 })).toMatchObject({ glow: 0, scale: 1.08 });
  });
});

it('says that the app is loading', async () => {
  await renderSettled(<NuvraApertureLoader />);
  expect(screen.getByRole('progressbar', { name: 'Loading' })).toHaveAttribute('aria-busy', 'true');
});
