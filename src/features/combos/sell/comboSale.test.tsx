import { settleMarket } from '@sandbox/world/markets/world.ts';
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { steerMoney } from '@sandbox/world/money/steering.ts';
import { forgetCombos } from '@sandbox/world/venue/comboExecutions.ts';
import { balanceOfCombo, holdCombo } from '@sandbox/world/venue/heldCombos.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderApp } from '@test/renderApp';
import { renderAppHook } from '@test/renderAppHook';
import { act, screen, waitFor } from '@testing-library/react';
import { floorToCents } from '@/core/cents';
import { mapComboPositions } from '@/core/positions/combos/comboPositions';
import { useComboActivity } from '@/core/positions/combos/useComboActivity';
import { openPositionSale } from '@/features/positions/actions/sellPosition';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { settlePrices, whileSigning } from '../execution/combo.fixture';
import { cutToMillionths } from '../execution/millionths';
import { ComboSellSheet } from './ComboSellSheet';
import type { ComboSale } from './openComboSale';
import { startSale } from './sale.fixture';
import { useComboSale } from './useComboSale';

const QUOTE = /combos\/executions$/;
const SIGNATURE = /combos\/executions\/[^/]+\/signature$/;
const CANCEL = /combos\/executions\/[^/]+\/cancel$/;
const READ = /combos\/executions\/[^/]+$/;

afterEach(() => jest.restoreAllMocks());

test.each([
  ['20', '20000000'],
  ['0.1234569', '123456'],
  ['0.0000009', '0'],
  ['1e-7', '0'],
  ['', '0'],
])('of a balance of "%s", %s millionths are sold', (balance, shares) => {
  expect(cutToMillionths(balance)).toBe(shares);
});

test('the first press shows what the shares fetch at least, the second sells them at that quote', async () => {
  const { sale, press, getQuote, earned, sharesLeft, writes, toasts, onSold, look } = await startSale();
  const draft = useComboBuilderStore.getState();
  expect(sale()).toMatchObject({ shares: '20', status: undefined, proceeds: undefined });
  const proceeds = await getQuote();
  expect([earned(), writes()]).toEqual([0n, [1, 0, 0]]);

  await press();
  await look();
  await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
  expect([earned(), sharesLeft(), writes()]).toEqual([proceeds, [0n], [1, 1, 0]]);
  expect(toasts.success.mock.calls).toEqual([[expect.stringMatching(/^Combo sold for \$\d+\.\d\d$/)]]);
  expect(useComboBuilderStore.getState()).toBe(draft);
});

test('an activity that is on screen tells of the sale as soon as the venue has heard of it', async () => {
  const { press, getQuote, look, onSold } = await startSale();
  const { result } = await renderAppHook(() => useComboActivity());
  const deeds = () => result.current.activity.map(({ eventKind }) => eventKind);
  await waitFor(() => expect(deeds()).toEqual(['BUY']));
  await getQuote();
  await press();
  await look();
  await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
  await waitFor(() => expect(deeds()).toEqual(['SELL', 'BUY']));
});

test('a linked account sells its own combo, whatever becomes of the same one in the managed account', async () => {
  const linked = await startSale({}, 'linked');
  const { app, sandbox, combo, press, getQuote, look, earned, sharesLeft, writes, reopenSheet, sale } =
    linked;
  const same = holdCombo(sandbox, app.person.id, combo.legs, { shares: 20_000_000n, dollars: 5_000_000n });
  expect(same.positionId).toBe(combo.positionId);
  const managed = await renderAppHook(() => useComboSale({ ...linked.sold, linkedAccountId: undefined }));
  const proceeds = await getQuote();
  expect(managed.result.current).toMatchObject({ status: undefined, proceeds: undefined });
  await reopenSheet();
  await waitFor(() => expect(sale().proceeds).toBeDefined());
  await press();
  await look();
  await waitFor(() => expect(linked.onSold).toHaveBeenCalledTimes(1));
  expect([earned(), sharesLeft(), writes()]).toEqual([proceeds, [0n], [1, 1, 0]]);
  expect(balanceOfCombo(same).shares).toBe(20_000_000n);
});

test('a press during either step does nothing', async () => {
  const { sale, writes, onSold, look } = await startSale();
  const pressTwice = () => act(() => Promise.all([sale().confirm(), sale().confirm()]));
  await pressTwice();
  await waitFor(() => expect(sale().proceeds).toBeDefined());
  await pressTwice();
  await look();
  await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
  expect(writes()).toEqual([1, 1, 0]);
});

describe('a lost answer', () => {
  test('to the request for quote has sold nothing, and the next press asks anew', async () => {
    const { sandbox, sale, press, getQuote, earned, look, onSold } = await startSale();
    sandbox.faults.add({ kind: 'lose-answer', path: QUOTE });
    await press();
    expect(sale()).toMatchObject({ problem: 'Combo sell failed.', status: undefined, canConfirm: true });
    const proceeds = await getQuote();
    await press();
    await look();
    await waitFor(() => expect(onSold).toHaveBeenCalled());
    expect(earned()).toBe(proceeds);
  });

  test('to the signature offers no signing until the sale has been read, also in a reopened sheet', async () => {
    const { sandbox, sale, press, getQuote, earned, look, onSold, writes, reopenSheet, toasts } =
      await startSale();
    const proceeds = await getQuote();
    steerMoney(sandbox, { stuckIn: 'accepting_quote' });
    sandbox.faults.add({ kind: 'lose-answer', path: SIGNATURE });
    const found = sandbox.faults.add({ kind: 'unreachable', path: READ, times: Number.POSITIVE_INFINITY });
    await press();
    const unknown = { status: 'acceptance_unknown', canConfirm: false, problem: undefined };
    expect(sale()).toMatchObject(unknown);
    await reopenSheet();
    expect(sale()).toMatchObject(unknown);
    await press();
    found();
    await look();
    await waitFor(() => expect(sale().status).toBe('accepting_quote'));
    await press();

    steerMoney(sandbox, { stuckIn: null });
    await look();
    await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
    expect([earned(), writes(), toasts.error.mock.calls]).toEqual([proceeds, [1, 1, 0], []]);
  });

  test('to the cancellation of an old quote does not keep it from being sold for what was agreed', async () => {
    const { sandbox, combo, press, getQuote, earned, look, onSold, writes, toasts } = await startSale();
    const picks = combo.legs.map(({ market }) => market);
    settlePrices(sandbox, picks, 0.5);
    // Too short to sign in.
    steerMoney(sandbox, { preparationMs: 1900 });
    const agreed = await getQuote();
    steerMoney(sandbox, { preparationMs: 60_000 });
    sandbox.faults.add({ kind: 'lose-answer', path: CANCEL });
    await press();
    await look();
    await waitFor(() => expect(onSold).toHaveBeenCalled());
    expect([writes(), toasts.error.mock.calls]).toEqual([[2, 1, 1], []]);
    // The next quote is another one, and hardly less.
    expect(earned()).not.toBe(agreed);
    expect(earned()).toBeGreaterThan((agreed * 99n) / 100n);
  });
});

test('a fresh quote that brings less is shown before anything is sold', async () => {
  const { sandbox, combo, sale, press, getQuote, writes, sharesLeft } = await startSale();
  const picks = combo.legs.map(({ market }) => market);
  settlePrices(sandbox, picks, 0.5);
  steerMoney(sandbox, { preparationMs: 1900 });
  const agreed = await getQuote();
  steerMoney(sandbox, { preparationMs: 60_000 });
  for (const { market, outcome } of combo.legs) settlePrices(sandbox, [market], outcome === 0 ? 0.49 : 0.51);
  await press();
  await waitFor(() => expect(sale().proceeds).toBeDefined());
  expect(Number(sale().proceeds) * 1e6).toBeLessThan(Number(agreed));
  expect([writes(), sharesLeft()]).toEqual([[2, 0, 1], [20_000_000n]]);
});

test.each(['amount', 'wallet'] as const)('a quote with another %s is not signed', async (misprepares) => {
  const { sandbox, sale, press, getQuote, writes } = await startSale();
  const sign = whileSigning(() => undefined);
  steerMoney(sandbox, { misprepares });
  await getQuote();
  await press();
  expect(sale()).toMatchObject({ status: undefined, problem: expect.stringMatching(/what you reviewed/) });
  expect(sign).not.toHaveBeenCalled();
  expect(writes()).toEqual([1, 0, 1]);
});

test('nothing is handed over for somebody who leaves while the wallet signs', async () => {
  const { app, sale, press, getQuote, writes, toasts, earned } = await startSale();
  await getQuote();
  whileSigning(() => app.signOut());
  await press();
  await app.signIn('ben@example.com');
  expect([writes(), earned()]).toEqual([[1, 0, 0], 0n]);
  expect(sale()).toMatchObject({ phase: 'idle', problem: undefined, status: undefined });
  expect(Object.values(toasts).flatMap(({ mock }) => mock.calls)).toEqual([]);
});

test('a sale that nobody takes says so, and the shares stay', async () => {
  const { sandbox, sale, press, getQuote, look, earned, sharesLeft } = await startSale();
  await getQuote();
  steerMoney(sandbox, { endsIn: 'failed' });
  await press();
  await look();
  await waitFor(() => expect(sale().problem).toBe('Nobody took the other side of this combo.'));
  expect([sale().status, earned(), sharesLeft()]).toEqual([undefined, 0n, [20_000_000n]]);
});

test.each(['signature_expired', 'canceled'])(
  'a sale that ends as %s is told, also when that is read before the signature is answered',
  async (endsIn) => {
    const { sandbox, sale, getQuote, look, writes, toasts } = await startSale();
    await getQuote();
    steerMoney(sandbox, { endsIn });
    sandbox.faults.add({ kind: 'late', path: SIGNATURE, delayMs: 3000 });
    const pressed = sale().confirm();
    await waitFor(() => expect(writes()).toEqual([1, 1, 0]));
    await look();
    await waitFor(() => expect(toasts.error.mock.calls).toEqual([['Combo sell failed.', { maxLines: 3 }]]));
    await act(() => pressed);
    expect([sale().status, toasts.error.mock.calls.length]).toEqual([undefined, 1]);
  },
);

test('a sale that the backend finds only after some seconds is followed all the same', async () => {
  const { sandbox, press, getQuote, look, onSold, toasts } = await startSale();
  steerHabits(sandbox, ['new-combo-found-later']);
  await getQuote();
  await press();
  await look();
  await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
  expect(toasts.info).not.toHaveBeenCalled();
});

test('a sale that the backend has forgotten claims no end', async () => {
  const { app, sandbox, sale, press, getQuote, look, toasts } = await startSale();
  await getQuote();
  steerMoney(sandbox, { stuckIn: 'accepting_quote' });
  await press();
  forgetCombos(sandbox, app.person.id);
  await look();
  await waitFor(() => expect(sale().problem).toMatch(/Look at your positions/));
  expect([toasts.success.mock.calls, toasts.error.mock.calls]).toEqual([[], []]);
});

test('a quote that lapses ends quietly, and what it said can still be sold for with one press', async () => {
  const { clock, combo, sandbox, sale, getQuote, press, look, toasts, writes, onSold } = await startSale();
  settlePrices(
    sandbox,
    combo.legs.map(({ market }) => market),
    0.5,
  );
  await getQuote();
  const { proceeds } = sale();
  clock.skip(61_000);
  await look();
  await waitFor(() => expect(sale().expiresAt).toBeUndefined());
  expect([sale().problem, toasts.error.mock.calls]).toEqual([undefined, []]);
  expect(sale()).toMatchObject({ status: 'quote_ready', proceeds, canConfirm: true });
  await press();
  await look();
  await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
  expect(writes()).toEqual([2, 1, 0]);
});

test('a quote that does not come can be asked for anew after a while', async () => {
  const { clock, sandbox, sale, press, look, writes, toasts } = await startSale();
  steerMoney(sandbox, { stuckIn: 'requesting_quote' });
  await press();
  await look();
  await waitFor(() => expect(sale()).toMatchObject({ status: 'requesting_quote', canConfirm: false }));
  await press();
  expect(writes()).toEqual([1, 0, 0]);
  clock.skip(31_000);
  await waitFor(() => expect(sale().canConfirm).toBe(true));
  steerMoney(sandbox, { stuckIn: null });
  await press();
  await waitFor(() => expect(sale().status).toBe('quote_ready'));
  expect([writes(), toasts.error.mock.calls]).toEqual([[2, 0, 1], []]);
});

test('lost credentials are renewed on the way', async () => {
  const { app, sandbox, getQuote, writes } = await startSale();
  venueAccountOf(sandbox, app.person.id).isAuthorized = false;
  await getQuote();
  expect(writes()).toEqual([2, 0, 0]);
});

test('of a combo that nobody has valued, the sheet names neither a value nor a profit', async () => {
  const legs = [{ positionId: 'a' }, { positionId: 'b' }];
  const held = { comboPositionId: '1', status: 'OPEN', sharesBalance: '20', entryCostUsdc: 4 };
  const [position] = mapComboPositions([{ ...held, sellAvailable: true, legs }]);
  if (position) openPositionSale(position, undefined);
  const sale = useSheetPayloadStore.getState().payloads.get(SHEET_IDS.COMBO_SELL) as ComboSale;
  await renderApp(<ComboSellSheet {...sale} onClose={() => undefined} />);
  expect(screen.getByTestId('combo.sell.amount')).toHaveTextContent('—');
  expect(screen.getByTestId('combo.sell')).toHaveTextContent(/You paid\$4\.00/);
  expect(screen.queryByText('Profit')).toBeNull();
});

test('the sheet says aloud what the combo fetches, but not each second of the quote', async () => {
  const { sold, getQuote } = await startSale();
  await renderApp(<ComboSellSheet {...sold} question="Both win" shares={20} onClose={() => undefined} />);
  const isSpoken = (part: string) =>
    screen.getByTestId(`combo.sell.${part}`).closest('[aria-live]')?.getAttribute('aria-live') === 'polite';
  expect([isSpoken('amount'), isSpoken('status')]).toEqual([true, true]);
  await getQuote();
  expect(screen.getByTestId('combo.sell.status')).toHaveTextContent(/expires in \d+s/);
  expect([isSpoken('amount'), isSpoken('status')]).toEqual([true, false]);
});

test('what is paid, received and lost adds up to the cent', async () => {
  const { sold, sale, getQuote } = await startSale();
  await getQuote();
  const entryCost = floorToCents(Number(sale().proceeds)) + 0.996;
  const facts = { question: 'Both win', shares: 20, entryCost };
  await renderApp(<ComboSellSheet {...sold} {...facts} onClose={() => undefined} />);
  expect(screen.getByTestId('combo.sell')).toHaveTextContent(/Loss−\$1\.00/);
});

test('while its sheet closes, a combo that was sold is not offered for sale again', async () => {
  const { sold, sale, press, getQuote, look, onSold } = await startSale();
  let close = (): void => undefined;
  const closing = new Promise<void>((resolve) => {
    close = resolve;
  });
  const forgetSheets = provideNativeSheets({ present: async () => undefined, dismiss: () => closing });
  await presentSheet(SHEET_IDS.COMBO_SELL, { ...sold, question: 'Both win', shares: 20 });
  await getQuote();
  await press();
  await look();
  await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
  expect(sale()).toMatchObject({ status: 'confirmed', proceeds: expect.any(String), canConfirm: false });
  close();
  await waitFor(() => expect(sale()).toMatchObject({ status: undefined, canConfirm: true }));
  expect(onSold).toHaveBeenCalledTimes(1);
  forgetSheets();
});

test('a combo that is decided meanwhile is not sold', async () => {
  const { sandbox, combo, sale, press, earned } = await startSale();
  const [leg] = combo.legs;
  if (leg) settleMarket(sandbox, leg.market, leg.outcome === 0 ? 1 : 0);
  await press();
  expect([sale().problem, earned()]).toEqual(['This Combo is decided and cannot be sold.', 0n]);
});

test.each([{ legPositionIds: ['1'] }, { sharesBalance: '0.0000001' }])(
  'a position with %j is not ready to sell',
  async (overrides) => {
    const { press, toasts, writes } = await startSale(overrides);
    await press();
    expect(toasts.error.mock.calls).toEqual([['Combo position is not ready to sell.']]);
    expect(writes()).toEqual([0, 0, 0]);
  },
);
