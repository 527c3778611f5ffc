import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import type { FiatDisplayCurrency } from '../pickerPayloads';
import { groupCurrencies } from './currencyChoice';

const SLOW = { timeout: 20_000 };

const currency = (code: string, name: string, symbol: string): FiatDisplayCurrency => ({
  code,
  name,
  symbol,
  flag: '🏳️',
});
const [usd, eur, brl] = [
  currency('USD', 'US Dollar', '$'),
  currency('EUR', 'Euro', '€'),
  currency('BRL', 'Brazilian Real', 'R$'),
];
const isOpen = (id: (typeof SHEET_IDS)[keyof typeof SHEET_IDS]) =>
  useSheetPayloadStore.getState().openSheets.has(id);
const part = (id: string) => screen.findByTestId(id, undefined, SLOW);

/** Nothing reports the end of a sheet's way down in these tests. */
const letSheetsClose = () =>
  provideNativeSheets({ present: async () => undefined, dismiss: async () => undefined });

test.each([
  [[' eur', ''], '', ['EUR'], ['BRL', 'USD']],
  [[], 'r', [], ['BRL', 'EUR', 'USD']],
  [['USD'], '$', ['USD'], ['BRL']],
])('recommended %j and the search "%s" give %j, then %j', (codes, search, first, then) => {
  const { recommended, others } = groupCurrencies([usd, eur, brl], codes, search);
  expect([recommended, others].map((group) => group.map(({ code }) => code))).toEqual([first, then]);
});

test('the state selector stays open until the choice has taken effect, and after one that failed', async () => {
  await renderApp(null);
  const onSelectState = jest.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined);
  await presentSheet(SHEET_IDS.RAMP_STATE_SELECTOR, { selectedStateCode: 'ny', onSelectState });
  expect(await part('ramp-state.ny')).toHaveAttribute('aria-pressed', 'true');
  letSheetsClose();
  fireEvent.click(await part('ramp-state.ca'));
  await waitFor(() => expect(onSelectState).toHaveBeenCalledTimes(1));
  expect(isOpen(SHEET_IDS.RAMP_STATE_SELECTOR)).toBe(true);
  const failed = await part('ramp-state.ca');
  await waitFor(() => expect(failed).not.toHaveAttribute('aria-busy', 'true'));
  fireEvent.click(await part('ramp-state.pr'));
  await waitFor(() => expect(isOpen(SHEET_IDS.RAMP_STATE_SELECTOR)).toBe(false), SLOW);
  expect(onSelectState).toHaveBeenLastCalledWith({ code: 'PR', name: 'Puerto Rico' });
});

test('a way to pay is handed back as it was given', async () => {
  await renderApp(null);
  const onSelectMethod = jest.fn();
  const method = {
    id: 'coinbase:guest_checkout_apple_pay',
    name: 'Apple Pay',
    providerId: 'coinbase' as const,
  };
  await presentSheet(SHEET_IDS.PAYMENT_METHOD, { methods: [method], onSelectMethod });
  const row = await part(`payment-method.${method.id}`);
  letSheetsClose();
  fireEvent.click(row);
  expect(onSelectMethod).toHaveBeenCalledWith(method);
  await waitFor(() => expect(isOpen(SHEET_IDS.PAYMENT_METHOD)).toBe(false), SLOW);
});
