import { act, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { type OpenPayment, usePaymentRecords } from './openPayments';
import { PaymentNotice } from './PaymentNotice';
import { keepPayment, noteSearch, usePaymentSearches } from './paymentSearches';

const payment = (openedAt: number, news: Partial<OpenPayment> = {}) => ({ openedAt, ...news }) as OpenPayment;
const keeper = (isPaid: boolean) => ({ isOnScreen: false, isPaid });
const notice = () => screen.queryByTestId('buy.payment-notice');

test('a checkout that was left unpaid is not called the last one once a later one was paid', async () => {
  keepPayment('left', keeper(false));
  noteSearch('left', { doubt: 'unlikely', release: () => undefined });
  usePaymentRecords.setState({ payments: [payment(1)] });
  await renderSettled(<PaymentNotice />);
  expect(notice()).toHaveTextContent('Your last checkout seems unpaid so far.');

  // What was bought for the person's own wallet leaves no record.
  act(() => keepPayment('paid', keeper(true)));
  expect(notice()).toBeNull();
  // After a restart only the records tell of it. The one that is still asked about was saved last.
  act(() => usePaymentSearches.setState({ known: new Map([['left', keeper(false)]]) }));
  expect(notice()).not.toBeNull();
  act(() => usePaymentRecords.setState({ payments: [payment(2, { followedAs: 'order' }), payment(1)] }));
  expect(notice()).toBeNull();

  act(() => usePaymentRecords.setState({ payments: [payment(2, { followedAs: 'order' }), payment(3)] }));
  expect(notice()).not.toBeNull();
});
