import { renderApp } from '@test/renderApp';
import { screen } from '@testing-library/react';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { CashOutStatusStep } from './CashOutStatusStep';
import { buildCashOutBreakdown } from './cashOutModel';
import type { CashOutFlow } from './useCashOutFlow';

test('whoever sends the USDC by a press reads before it how much goes where', async () => {
  const record = {
    cashOutId: 'cash-out-1',
    active: true,
    state: 'owed',
    stage: 'finish_sending',
    nextAction: 'SEND_DEPOSIT',
    request: { amount: '100000000', source: 'cash', recipientAddress: '0x1' },
    legs: {
      payout: {
        partnerOrderId: 'cash-out-1',
        depositAddress: `0x${'ab'.repeat(20)}`,
        depositAmount: '99.50248800',
      },
    },
  } as CashOutStatus;
  const flow = { deposit: 'unsent', breakdown: buildCashOutBreakdown({ amountUsd: 100 }) } as CashOutFlow;
  const attempt = { cashOutId: 'cash-out-1', ownerAccount: 'ada', createdAt: 0, record };
  await renderApp(<CashOutStatusStep flow={flow} attempt={attempt} onClose={() => undefined} />);
  expect(screen.getByTestId('cashout.status')).toHaveTextContent(
    /99\.502488 USDC.*To MoonPay at 0xabababab\.\.\.ababababab/,
  );
  expect(screen.getByRole('button', { name: 'Send USDC to MoonPay' })).toBeEnabled();
});
