import { steerBridges } from '@sandbox/services/chains/bridgeRequests.ts';
import { closeApp } from '@test/closeApp';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { clearBridge, useBridgeStatusStore } from '../bridge/bridgeStatusStore';
import { startWithdrawing } from '../withdraw/withdrawing.fixture';
import { UnsettledTransfersHost } from './UnsettledTransfersHost';
import { openUnsettledTransfers } from './unsettledTransfers';

const told = () => useBridgeStatusStore.getState().transactions;

/** Somebody whose app was closed while a withdrawal of $25 was on its way. */
async function startAgain(whileClosed: (withdrawing: Awaited<ReturnType<typeof startWithdrawing>>) => void) {
  const withdrawing = await startWithdrawing();
  const { sandbox, person, review, confirm, reach } = withdrawing;
  steerBridges(sandbox, person.id, 'pending');
  await review('25');
  confirm();
  await reach('pending');
  await closeApp(withdrawing, () => whileClosed(withdrawing));
  const { unmount } = await renderAppHook(UnsettledTransfersHost);
  return { ...withdrawing, unmount };
}

test.each([
  ['arrived', undefined, 'success', 0],
  ['was lost', 'fails', 'failure', 1],
] as const)(
  'that a transfer %s while the app was closed is told once, on whatever screen',
  async (_, mishap, status, kept) => {
    const { unmount } = await startAgain(({ sandbox, person, clock }) => {
      steerBridges(sandbox, person.id, mishap);
      clock.skip(6000);
    });
    await waitFor(() => expect(told()).toMatchObject([{ status, amount: '25', fromToken: 'Cash' }]));
    // The toast has been read. Where lost money is, a screen tells better.
    act(() => clearBridge());
    await waitFor(async () => expect(await openUnsettledTransfers().lookUp(() => true)).toHaveLength(kept));

    unmount();
    await renderAppHook(UnsettledTransfersHost);
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(told()).toEqual([]);
  },
);
