import { act, fireEvent, render, screen } from '@testing-library/react';
import type { PredictionPurchaseStatus } from '@/core/predictions/purchases/purchaseRecords';
import * as toasts from '@/core/trading/notices/predictionToasts';
import { getPredictionToastPresentation } from '@/core/trading/notices/toastPresentation';
import { attemptWith, resultWith, statusWith, termsWith } from '@/core/trading/purchases/purchase.fixture';
import { releaseAllToasts, useHeldToasts } from '@/ui/feedback/heldToasts';
import { setAppLanguage, t } from '@/ui/language';
import { showOrderPendingToast } from '../order/sendOrder';
import { drawPredictionToast, PredictionToast } from './PredictionToast';
import { purchaseProgressCopy } from './purchaseProgressCopy';
import { describeTradeEnd } from './tellAcceptedOrder';

const LONG = 'word '.repeat(33).trim();

test.each<[() => void, string[], number?]>([
  [
    () => toasts.showTradeMatchedToast('Yes', 'BUY', 0.42, 10),
    ['Buy order matched', 'Yes · 10 shares · 42.00¢ · Waiting for trade confirmation.'],
  ],
  [() => toasts.showPredictionOrderFilledToast('No', 0.5), ['Order filled', 'No · 50.00¢']],
  [() => toasts.showTradeFailedToast(), ['Order failed', 'The venue did not complete this order.']],
  [
    () => toasts.showPredictionOrderCancelledToast(),
    ['Order cancelled', 'Any earlier fills remain in your positions.'],
  ],
  [() => toasts.showPredictionErrorToast('Edit amount', 'Too small.'), ['Edit amount', 'Too small.']],
  [
    () => toasts.showPositionRedemptionFailedToast('claim', new Error(' Not yours. ')),
    ["Couldn't collect winnings", 'Not yours.'],
  ],
  [
    () => toasts.showPositionRedemptionFailedToast('clear', { code: 4001 }),
    ["Couldn't clear position", 'The request was cancelled.'],
  ],
  [() => toasts.showPredictionInfoToast(), ['Order update']],
  [() => toasts.showPredictionInfoToast(LONG), [LONG], Number.POSITIVE_INFINITY],
])('toast %# reads as it should', async (...[show, lines, duration = 5000]) => {
  const draw = jest.fn();
  toasts.providePredictionToasts(draw);
  show();
  const [options, shownMs] = draw.mock.calls[0];
  const { container } = await act(async () => render(<PredictionToast options={options} />));
  // Icons are letters of a font's private range.
  expect(container.textContent?.replace(/\p{Co}/gu, '')).toBe(lines.join(''));
  expect(shownMs).toBe(duration);
});

test.each([
  ['Yes', 'Oui'],
  ['No change · No', 'No change · Non'],
  ['Lakers', 'Lakers'],
])('a toast about "%s" says "%s" in French', async (outcome, said) => {
  await setAppLanguage('fr');
  expect(getPredictionToastPresentation({ type: 'order-filled', outcome }, t)?.detail).toBe(said);
  await setAppLanguage('en');
});

const settling = (averagePrice: string) =>
  ({ state: 'settling', active: true, result: resultWith({ settlement: 'pending', averagePrice }) }) as const;
const partial = (filledShares: string) =>
  ({ state: 'partially_filled', result: resultWith({ filledShares }) }) as const;

test.each<[Partial<PredictionPurchaseStatus>, string, string, string?]>([
  [{ state: 'funding', active: true }, 'confirming', 'Buying…'],
  [{ state: 'target_unknown', active: true }, 'confirming', 'Still confirming…', 'support'],
  [{ state: 'manual_review' }, 'unknown', 'Purchase needs support', 'support'],
  [settling('0.5'), 'confirming', 'Order matched'],
  [settling('1.2'), 'confirming', 'Buying…'],
  [{ state: 'unfilled' }, 'unfilled', 'No shares bought'],
  [{ state: 'failed' }, 'failed', 'Couldn’t buy', 'review'],
  [{ state: 'accepted' }, 'confirming', 'Buying…'],
  [partial('12.349'), 'partial', 'Bought 12.34 Yes shares (partial)'],
  [partial('0.004'), 'partial', 'Bought <0.01 Yes shares (partial)'],
  [{ result: resultWith({ filledShares: '0' }) }, 'filled', 'Purchase complete'],
  [{ terms: termsWith({ outcome: 'NO', outcomeLabel: 'Otters' }) }, 'filled', 'Bought 20 Otters shares'],
])('purchase %# is told truthfully', (...[changes, ...expected]) => {
  const read = statusWith(changes);
  const { status, title, action } = purchaseProgressCopy(attemptWith({ status: read, terms: read.terms }));
  expect([status, title, action].filter(Boolean)).toEqual(expected);
});

test('the No of one answer among several is not told as no shares', () => {
  const display = {
    ...{ outcomeLabel: 'No change · No', marketTitle: 'What will the Fed decide?' },
    ...{ enabled: true, shareAfterFill: false },
  };
  const told = { title: 'Bought 20 No shares', detail: 'No change · What will the Fed decide?' };
  expect(purchaseProgressCopy(attemptWith({ status: statusWith(), display }))).toMatchObject(told);
  const bought = describeTradeEnd({ isBuy: true, ...display }, 20, false);
  expect(getPredictionToastPresentation({ type: 'order-filled', ...bought })).toMatchObject(told);
});

test('once an order has ended, it is not called pending again', () => {
  toasts.providePredictionToasts(drawPredictionToast);
  showOrderPendingToast();
  expect(useHeldToasts.getState()).toHaveLength(1);
  toasts.showPredictionToast({ type: 'order-filled', orderId: '0xO1' });
  expect(useHeldToasts.getState()).toEqual([expect.objectContaining({ id: 'order-0xo1' })]);
  releaseAllToasts();
});

test('its close button leaves the unread toasts beneath it', async () => {
  toasts.providePredictionToasts(drawPredictionToast);
  toasts.showPredictionOrderFilledToast('Yes', 0.5);
  toasts.showPredictionErrorToast('Edit amount');
  const [unread, front] = useHeldToasts.getState();
  await act(async () => render(front?.view));
  fireEvent.click(screen.getByRole('button', { name: 'Dismiss' }));
  expect(useHeldToasts.getState()).toEqual([unread]);
  releaseAllToasts();
});
