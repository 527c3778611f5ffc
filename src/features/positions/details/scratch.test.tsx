import { mkdirSync, writeFileSync } from 'node:fs';
import { givePosition } from '@sandbox/testing/givePosition.ts';
import { settleMarket } from '@sandbox/world/markets/world.ts';
import { giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import { enterOrder } from '@sandbox/world/venue/venueAccount.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act } from '@testing-library/react';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { getComboPositions } from '@/features/combos/positions/comboReads';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { t } from '@/ui/language';
import { PositionAssetRow } from '../rows/PositionAssetRow';
import {
  createManagedPredictionPositionAccountScope,
  scopePredictionPositions,
} from '../snapshot/accountScope';
import { mapComboPositions } from '../snapshot/comboPositions';
import { fetchPredictionPositions } from '../snapshot/fetchPredictionPositions';
import { mapPolymarketPositions } from '../snapshot/predictionPosition';
import { PredictionPositionDetailsSheet } from './PredictionPositionDetailsSheet';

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
  callback: ResizeObserverCallback;
  constructor(callback: ResizeObserverCallback) {
    this.callback = callback;
  }
  observe(target: Element) {
    setTimeout(
      () => this.callback([{ target, contentRect: { width: 360, height: 740 } } as never], this as never),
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
  Object.defineProperty(HTMLElement.prototype, 'offsetWidth', { configurable: true, get: () => 288 });
  Object.defineProperty(HTMLElement.prototype, 'offsetHeight', { configurable: true, get: () => 120 });
});

async function dump(name: string, app: { fetch(u: string): Promise<Response> }, element: Element) {
  let css = '';
  for (const sheet of Array.from(document.styleSheets))
    for (const rule of Array.from(sheet.cssRules)) css += `${rule.cssText}\n`;
  const copy = element.cloneNode(true) as Element;
  for (const image of Array.from(copy.querySelectorAll('img'))) {
    const src = image.getAttribute('src') ?? '';
    if (!src.startsWith('http://localhost')) continue;
    const answer = await app.fetch(src);
    const body = Buffer.from(await answer.arrayBuffer()).toString('base64');
    image.setAttribute('src', `data:${answer.headers.get('content-type')};base64,${body}`);
  }
  mkdirSync('/tmp/w/shots', { recursive: true });
  writeFileSync(
    `/tmp/w/shots/${name}.json`,
    JSON.stringify({ css, html: copy.outerHTML, rootClass: document.documentElement.className }),
  );
}

const wait = (ms: number) => act(() => new Promise((r) => setTimeout(r, ms)));

(process.env.THEME ? test : test.skip)(
  'pictures',
  async () => {
    const app = await startTestApp();
    const { sandbox, person } = app;
    const first = givePosition(sandbox, person.id, { shares: 25, price: 0.4 });
    enterOrder(sandbox, person.id, { tokenId: first.tokenId, side: 'SELL', price: 0.95, shares: 5 });
    const won = givePosition(sandbox, person.id, { shares: 1234.5, price: 0.4 });
    settleMarket(sandbox, won.market, 0);
    const lost = givePosition(sandbox, person.id, { shares: 30, price: 0.6 });
    settleMarket(sandbox, lost.market, 1);
    giveCombo(sandbox, person.id, { picks: 5, shares: 40 });
    const scope = createManagedPredictionPositionAccountScope(person.venue);
    const singles = mapPolymarketPositions(
      scopePredictionPositions(await fetchPredictionPositions(person.venue), scope),
      t,
    );
    const combos = mapComboPositions((await getComboPositions({ address: person.venue })).positions);
    const ignore = () => undefined;
    const show = (position: unknown) =>
      useSheetPayloadStore.getState().setPayload(SHEET_IDS.PREDICTION_POSITION_DETAILS, {
        position,
        accountId: person.id,
        onViewMarket: ignore,
        onViewActivity: ignore,
        onCancelOrder: ignore,
      });
    const all = [...singles, ...combos];
    show(all[0]);
    const view = await renderApp(
      <div data-testid="shot">
        <div data-testid="sheet" style={{ height: 740, display: 'flex', flexDirection: 'column' }}>
          <PredictionPositionDetailsSheet onClose={ignore} />
        </div>
        <div data-testid="rows" style={{ padding: 20 }}>
          {all.map((one, index) => (
            <PositionAssetRow
              key={one.id}
              position={one}
              isFirst={index === 0}
              isLast={index === all.length - 1}
              onPress={ignore}
            />
          ))}
        </div>
      </div>,
    );
    const find = (id: string) => document.querySelector(`[data-testid="${id}"]`) as Element;
    for (const theme of [process.env.THEME]) {
      for (const [index, one] of all.entries()) {
        await act(async () => show(one));
        await wait(2500);
        await dump(`${theme}-${index}`, sandbox, find('sheet'));
      }
      await dump(`${theme}-rows`, sandbox, find('rows'));
    }
    await act(async () => usePortfolioStore.setState({ isBalanceHidden: true }));
    await act(async () => show(all[0]));
    await wait(1000);
    await dump(`${process.env.THEME}-hidden`, sandbox, find('sheet'));
    void view;
  },
  120_000,
);
