import { render, screen } from '@testing-library/react';
import {
  providePredictionToasts,
  showOrderEndToast,
  showSentOrderToast,
} from '@/core/trading/notices/predictionToasts';
import { isStepMuted } from '@/core/trading/orders/ordersOnScreen';
import { drawPredictionToast } from '@/features/trade/notices/PredictionToast';
import { releaseAllToasts, useHeldToasts } from '@/ui/feedback/heldToasts';
import { showSuccessToast } from '@/ui/feedback/showToast';
import { setAppLanguage } from '@/ui/language';
import { showTradeToast } from './accountToasts';

jest.mock('@/frame/routes/thesisSessions', () => ({}));

beforeAll(() => providePredictionToasts(drawPredictionToast));
afterEach(releaseAllToasts);

/** What can be read now, and what returns when that has gone, in this order. */
function told(): string[] {
  return useHeldToasts
    .getState()
    .toReversed()
    .map(({ view }) => {
      const { unmount } = render(view);
      const text = screen.getByRole('alert').textContent ?? '';
      unmount();
      // Icons are letters of a font's private range.
      return text.replace(/[\u{e000}-\u{f8ff}\u{f0000}-\u{10ffff}]/gu, '');
    });
}

const hear = (id: string, status: string, size: string) => {
  if (!isStepMuted('0xO1', status))
    showTradeToast({ id, status }, { orderId: '0xo1', side: 'SELL', size, price: '0.41' });
};

test('an order that several trades fill is one notice, which only goes forward', () => {
  showSentOrderToast('Sell order submitted', '0xO1');
  hear('a', 'MATCHED', '85.26');
  hear('b', 'MATCHED', '24.23');
  expect(told()).toEqual(['Order matched: Sell 109.49 @ 41¢']);
  showSuccessToast('Saved');
  hear('a', 'MINED', '85.26');
  expect(told()).toEqual(['Saved', 'Processing: Sell 85.26 @ 41¢']);
  hear('a', 'CONFIRMED', '85.26');
  hear('b', 'MINED', '24.23');
  hear('a', 'MINED', '85.26');
  expect(told()).toEqual(['Trade confirmed: Sell 85.26 @ 41¢Share thesis', 'Saved']);
  hear('b', 'CONFIRMED', '24.23');
  showSentOrderToast('Sell order submitted', '0xO1');
  expect(told()).toEqual(['Trade confirmed: Sell 109.49 @ 41¢Share thesis', 'Saved']);
});

test('what the screen has told as the end stays, whatever the venue tells on the way', () => {
  hear('c', 'MATCHED', '109.49');
  showOrderEndToast({ message: 'Sold 109.49 shares. You keep the rest.', eventTitle: 'Rain?' }, '0xO1');
  for (const status of ['MATCHED', 'MINED', 'CONFIRMED']) hear('c', status, '109.49');
  expect(told()).toEqual(['Sold 109.49 shares. You keep the rest.Rain?']);
  hear('c', 'FAILED', '109.49');
  expect(told()).toEqual(['Trade failed: Sell 109.49 @ 41¢', 'Sold 109.49 shares. You keep the rest.Rain?']);
});

test('cheap shares are told at a price that makes up the sum with their number', () => {
  showTradeToast(
    { id: 'd', status: 'MATCHED' },
    { orderId: '0xo2', side: 'BUY', size: '462', price: '0.026' },
  );
  expect(told()).toContain('Order matched: Buy 462.00 @ 2.6¢');
});

test('the steps of a trade are told in the language of the app', async () => {
  await setAppLanguage('es');
  const own = { orderId: '0xo2', side: 'SELL', size: '5', price: '0.41' };
  showTradeToast({ id: 'd', status: 'CONFIRMED' }, own);
  await setAppLanguage('en');
  expect(told()).toEqual(['Operación confirmada: Venta 5.00 @ 41¢Compartir tesis']);
});
