import { writeFileSync } from 'node:fs';
import { act, render } from '@testing-library/react';
import { View } from 'react-native';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { PortfolioPieces } from './PortfolioPieces';

const SCALE = Number(process.env.SCALE ?? 1);
jest.mock('@/ui/layout/appDimensions', () => ({
  useAppDimensions: () => ({
    width: 360,
    height: 740,
    fontScale: Number(process.env.SCALE ?? 1),
    scale: 2,
    sideMargin: 0,
  }),
}));
jest.mock('react-native-unistyles', () => {
  const RN = jest.requireActual('react-native-web');
  const { lightTheme, darkTheme } = jest.requireActual('@/ui/theme/theme');
  const theme = process.env.THEME === 'dark' ? darkTheme : lightTheme;
  const rt = {
    insets: { top: 0, bottom: 0, left: 0, right: 0, ime: 0 },
    screen: { width: 360, height: 740 },
    fontScale: 1,
    themeName: process.env.THEME,
  };
  return {
    StyleSheet: {
      ...RN.StyleSheet,
      flatten: RN.StyleSheet.flatten,
      hairlineWidth: 0.5,
      configure() {},
      create: (input: unknown) => (typeof input === 'function' ? input(theme, rt) : input),
    },
    useUnistyles: () => ({ theme, rt }),
    withUnistyles: (c: unknown) => c,
    UnistylesRuntime: {
      ...rt,
      setTheme() {},
      setAdaptiveThemes() {},
      getTheme: () => theme,
      updateTheme() {},
      setRootViewBackgroundColor() {},
      miniRuntime: rt,
    },
    mq: new Proxy({}, { get: () => ({}) }),
  };
});
class Observer {
  constructor(private callback: ResizeObserverCallback) {}
  observe(target: Element) {
    setTimeout(
      () => this.callback([{ target, contentRect: { width: 320, height: 72 } } as never], this as never),
      0,
    );
  }
  unobserve() {}
  disconnect() {}
}
beforeAll(() => {
  Object.defineProperty(globalThis, 'ResizeObserver', {
    value: Observer,
    configurable: true,
    writable: true,
  });
  Object.defineProperty(HTMLElement.prototype, 'offsetWidth', { configurable: true, get: () => 320 });
  Object.defineProperty(HTMLElement.prototype, 'offsetHeight', { configurable: true, get: () => 72 });
});
(process.env.THEME ? test : test.skip)('pictures', async () => {
  const view = await act(async () =>
    render(
      <View testID="all" style={{ padding: 20, gap: 20 }}>
        <PortfolioPieces />
      </View>,
    ),
  );
  await act(() => new Promise((r) => setTimeout(r, 300)));
  if (process.env.HIDE) {
    await act(async () =>
      (view.getAllByTestId('portfolio.header.balance-visibility')[0] as HTMLElement).click(),
    );
  }
  let css = '';
  for (const sheet of Array.from(document.styleSheets))
    for (const rule of Array.from(sheet.cssRules)) css += `${rule.cssText}\n`;
  const html = view.getByTestId('all').outerHTML;
  if (SCALE !== 1) css += '';
  writeFileSync(
    `/tmp/h/shots/${process.env.THEME}${process.env.HIDE ? '-hidden' : ''}${SCALE !== 1 ? '-large' : ''}.json`,
    JSON.stringify({ css, html, scale: SCALE, rootClass: document.documentElement.className }),
  );
  void usePortfolioStore;
});
