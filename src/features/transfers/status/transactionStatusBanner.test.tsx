import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { inEnglish } from '@/core/translate';
import { type NewRampTransaction, useTransactionStatus } from '@/features/ramp/status/transactionStatus';
import { transactionStatusLook } from '@/features/ramp/status/transactionStatusLook';
import { renderSettled } from '@/ui/controls/renderSettled';
import { TransactionStatusBannerHost } from './TransactionStatusBannerHost';

const order: NewRampTransaction = {
  id: 'order-1',
  type: 'buy',
  status: 'processing',
  provider: 'moonpay',
  token: 'USDC',
  amount: '50',
  externalTransactionId: null,
};
const update = (
  changes: Parameters<ReturnType<typeof useTransactionStatus.getState>['updateTransaction']>[1],
) => act(async () => useTransactionStatus.getState().updateTransaction(order.id, changes));

async function follow(transaction: NewRampTransaction) {
  await renderSettled(
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <TransactionStatusBannerHost />
    </SafeAreaProvider>,
  );
  await act(async () => useTransactionStatus.getState().showTransaction(transaction));
}

test('a running order can be put aside, an ended one goes away', async () => {
  await follow(order);
  expect(screen.getByText('Processing your order...')).toBeInTheDocument();

  fireEvent.click(screen.getByRole('button', { name: 'Hide' }));
  expect(screen.queryByTestId('ramp.status')).toBeNull();
  await update({ status: 'completed' });
  fireEvent.click(screen.getByRole('button', { name: /^Purchase completed/ }));
  expect(screen.getByText('Purchase completed')).toBeInTheDocument();

  fireEvent.click(screen.getByRole('button', { name: 'Dismiss' }));
  await waitFor(() => expect(screen.queryByTestId('ramp.status')).toBeNull());
  expect(useTransactionStatus.getState().activeTransaction).toBeNull();
});

test('while nobody can tell how it is going, that can be asked again', async () => {
  await follow(order);
  await update({ pollingError: 'Status updates are temporarily unavailable.' });
  expect(screen.queryByText('This usually takes a few moments.')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }));
  expect(screen.getByText('This usually takes a few moments.')).toBeInTheDocument();
});

test.each([
  ['processing', { title: 'Converting your crypto...', progress: 0.72 }],
  ['failed', { message: 'Something went wrong while processing the transaction.' }],
  ['on-hold', { title: 'Processing transaction...', icon: 'time-outline', gradient: ['#111', '#111'] }],
])('a sale that is %s', (status, look) => {
  const sale = { type: 'sell', status: status as NewRampTransaction['status'], failureReason: '' } as const;
  expect(transactionStatusLook(sale, '#111', inEnglish)).toMatchObject(look);
});
