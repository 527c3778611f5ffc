import { steerHabits } from '@sandbox/world/money/habits.ts';
import { NEW_CONTRACT } from '@sandbox/world/venue/approvals.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderAppHook } from '@test/renderAppHook';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { provideApprovalQuestion } from '@/core/chains/venue/approvalQuestion';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { RELAY_CONTRACTS } from '@/core/wallet/secure/relay/relayContracts';
import { findRiskyContracts } from '@/core/wallet/secure/relay/riskyContracts';
import { enableTrading } from './enableTrading';
import { runReadinessPass } from './readinessPass';
import { watchRequests } from './requests.fixture';

jest.mock('@/core/analytics/errors/handledErrors');
const ask = jest.fn();
beforeEach(() => {
  jest.mocked(captureHandledError).mockClear();
  ask.mockReset();
  provideApprovalQuestion(ask);
});

/** Somebody new, while the venue has a contract that no build knows. */
async function start() {
  const app = await renderAppHook(() => useNuvraSDK().sdk, { ready: false });
  steerHabits(app.sandbox, ['approves-an-unknown-contract']);
  const sdk = app.result.current;
  if (!sdk) throw new Error('No SDK');
  const requests = watchRequests();
  return {
    app,
    account: () => venueAccountOf(app.sandbox, app.person.id),
    pass: () =>
      runReadinessPass({ sdk, userId: app.person.id, sessionId: 'one', ownerAddress: app.person.evm }),
    /** Why it failed, if it did. */
    async press() {
      const onStepFailed = jest.fn();
      await enableTrading({ platform: 'polymarket', sdk, evmAddress: app.person.evm }, { onStepFailed });
      return onStepFailed.mock.calls[0]?.[1];
    },
    sent: () => requests.count('/approvals/execute'),
  };
}

const QUESTION = {
  approvals: [{ holder: POLYMARKET_CONTRACTS.PUSD.toLowerCase(), taker: NEW_CONTRACT }],
};

test('a contract that the app doesn’t know is approved once the person has agreed to it, and nobody else for them', async () => {
  const { app, account, pass, press, sent } = await start();
  await pass();
  expect([ask.mock.calls.length, sent(), account().isApproved]).toEqual([0, 0, false]);
  // It ends quietly: whoever works on the app hears of the contract, but of no failure.
  expect(jest.mocked(captureHandledError).mock.calls.map(([, { location }]) => location)).toEqual([
    'venue.unknownApproval',
  ]);

  ask.mockResolvedValue(false);
  expect(await press()).toBe('Polymarket still waits for your approval. Nothing was signed.');
  expect([ask.mock.calls, sent()]).toEqual([[[QUESTION]], 0]);
  expect(await findRisky()).toEqual([]);

  ask.mockResolvedValue(true);
  expect(await press()).toBeUndefined();
  expect([ask.mock.calls.length, sent(), account().isApproved]).toEqual([2, 1, true]);
  // It may take their cash from now on, so that no quote of a bridge may call it.
  expect(await findRisky()).toEqual([NEW_CONTRACT]);

  // Agreed is agreed, also after a new sign-in and with nobody there.
  await app.signOut();
  await app.signIn();
  account().isApproved = false;
  await pass();
  expect([ask.mock.calls.length, account().isApproved]).toEqual([2, true]);

  await app.signOut();
  await app.signIn('ben@example.com');
  expect(await press()).toBeUndefined();
  expect(ask).toHaveBeenCalledTimes(3);

  /** Where the build doesn't name the bridge's contracts. */
  async function findRisky() {
    const list = RELAY_CONTRACTS as string[];
    const named = list.splice(0);
    const caller = { payer: app.person.venue, paysCoins: false };
    const risky = await findRiskyContracts(137, [NEW_CONTRACT], caller);
    list.push(...named);
    return [...risky];
  }
});

test('whoever presses while the account is being set up in the background is asked', async () => {
  const { account, pass, press } = await start();
  ask.mockResolvedValue(true);
  const [, failure] = await Promise.all([pass(), press()]);
  expect([failure, ask.mock.calls.length, account().isApproved]).toEqual([undefined, 1, true]);
});
