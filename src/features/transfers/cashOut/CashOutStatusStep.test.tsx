import { renderApp } from '@test/renderApp';
import { screen } from '@testing-library/react';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { CashOutStatusStep } from './CashOutStatusStep';
import { buildCashOutBreakdown } from './cashOutModel';
import { isCashLate } from './cashOutProgress';
import type { CashOutFlow } from './useCashOutFlow';

const payout = {
  partnerOrderId: 'cash-out-1',
  depositAddress: `0x${'ab'.repeat(20)}`,
  depositAmount: '99.50248800',
};

/** Shows a cash-out of $100. */
async function show(fields: object, more: Partial<CashOutFlow> = {}) {
  const record = {
    cashOutId: 'cash-out-1',
    active: true,
    state: 'owed',
    request: { amount: '100000000', source: 'cash', recipientAddress: '0x1' },
    legs: { payout },
    ...fields,
  } as CashOutStatus;
  const flow = { deposit: 'unsent', breakdown: buildCashOutBreakdown({ amountUsd: 100 }), ...more };
  const attempt = { cashOutId: 'cash-out-1', ownerAccount: 'ada', createdAt: 0, record };
  await renderApp(
    <CashOutStatusStep flow={flow as CashOutFlow} attempt={attempt} onClose={() => undefined} />,
  );
}

test('whoever sends the USDC by a press reads before it how much goes where', async () => {
  await show({ stage: 'finish_sending', nextAction: 'SEND_DEPOSIT' });
  expect(screen.getByTestId('cashout.status')).toHaveTextContent(
    /99\.502488 USDC.*To MoonPay at 0xabababab\.\.\.ababababab/,
  );
  expect(screen.getByRole('button', { name: 'Send USDC to MoonPay' })).toBeEnabled();
});

test.each([
  [100, 'Please confirm $100.00 once more.'],
  [112.5, 'This now takes $112.50 of your cash. Continue if you agree.'],
])('whoever has to confirm once more reads the figure: %s', async (toConfirm, text) => {
  await show(
    { stage: 'awaiting_transfer_signature', nextAction: 'SIGN_TRANSFER' },
    { toConfirm, asksToSign: true },
  );
  expect(screen.getByTestId('cashout.status.confirm')).toHaveTextContent(text);
  expect(screen.getByRole('button', { name: 'Continue' })).toBeEnabled();
});

test('a payout that is late no longer promises a date that has passed', async () => {
  const sent = {
    stage: 'sent',
    nextAction: 'WAIT',
    updatedAt: new Date(2026, 2, 2, 15).toISOString(),
  } as const;
  const isLate = [new Date(2026, 2, 5, 23), new Date(2026, 2, 6, 1)].map((now) =>
    isCashLate(sent, 'sent', now.getTime()),
  );
  expect(isLate).toEqual([false, true]);
  await show({ ...sent, state: 'sent' }, { needsSupport: true });
  expect(screen.getByTestId('cashout.status')).toHaveTextContent(
    'It was expected by Mar 5 and takes longer.',
  );
  expect(screen.getByRole('button', { name: 'Contact support' })).toBeEnabled();
});
