/*
 * Sends tokens and calls the sponsored way against a simulated chain and backend, disturbs them on
 * the way, and looks at what is left: how much money arrived, and whether the error lets a paid
 * send follow. The tests share a sandbox, an SDK and a wallet address, which are set anew before
 * each test, and a clock that moves on only when the mocked delay is called. Disturbances are
 * faults added to the sandbox, spies on the SDK's methods or a replaced fetch, and have to be in
 * place before the request they are meant for. Amounts of tokens are in the smallest unit.
 */
import { holdBlocks, submit } from '@sandbox/world/chains/evm/chain.ts';
import { NETWORKS } from '@sandbox/world/chains/evm/networks.ts';
import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { anything } from '@test/anything';
import { type EvmSponsorshipIntent, GaslessService } from '@/core/sdk/chainPlatform/GaslessService';
import { NuvraError } from '@/core/sdk/NuvraError';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { MPCWalletConnector } from '@/core/wallet/MPCWalletConnector';
import { signInWithWallets } from '@/core/wallet/signedIn.fixture';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { bnbService } from '../evm/BnbService';
import { isGaslessEnabled } from './gasless';
import { canSafelyFallbackFromGasless, getPendingGaslessTxHash } from './gaslessErrors';
import { executeGaslessTokenSend, executeGaslessTransaction } from './gaslessExecution';
import { noteSponsoredOwner, signIntent } from './intents';
import { SPONSOR_CONTRACTS } from './sponsorContract';

const FRIEND = '0x1111111111111111111111111111111111111111';
const INTENTS = '/api/v2/evm-sponsorship/intents';

/**
 * Jest lifts the mock below above the imports, and lets its factory use an outer variable only
 * because the name starts with "mock".
 */
let mockNow = 0;
jest.mock('../delay', () => ({
  delay: async (ms: number) => {
    // Time passes without waiting: the 80 refreshes of 750 ms in submitAndConfirm move this clock
    // by 60,000 ms at once.
    mockNow += ms;
  },
}));

/**
 * Empty until beforeEach has run. Tables of test.each and bodies of describe are evaluated
 * earlier, so they may only hold functions that use these later.
 */
let sandbox: ConnectedSandbox;
let sdk: NuvraSDK;
let me: string;

beforeEach(async () => {
  mockNow = Date.UTC(2026, 5, 1);
  // Reads the variable at each call, so that every delay brings the deadlines nearer. With a fixed
  // time, the loop in waitForTurn would never end while the wallet's turn doesn't come.
  jest.spyOn(Date, 'now').mockImplementation(() => mockNow);
  sandbox = connectSandbox();
  ({ sdk, evm: me } = await signInWithWallets(sandbox));
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
  // Puts back what jest.spyOn replaced, the clock among it. A fetch that was assigned by hand, as
  // in mineLate, is not covered.
  jest.restoreAllMocks();
});

const usdt = tokenBySymbol('bsc', 'USDT').asset;
/**
 * The fee of a token send is 50 hundredths of a percent: of 10,000 units it takes 50, so 9,950
 * arrive. Most sums below build on this.
 */
const send = (amount = 10_000n) => executeGaslessTokenSend(sdk, 'bsc', FRIEND, usdt, amount);
const received = () => balanceOf(sandbox, 'bsc', FRIEND, usdt);
/**
 * Turns the expected failure into a value. Both handlers go to one call of then, so the error for
 * work that succeeded isn't caught by the second handler and still fails the test.
 */
const failureOf = (work: Promise<unknown>) =>
  work.then(
    () => Promise.reject(new Error('It did not fail')),
    (error) => error,
  );

// First of all: once it is known, the treasury's address is not asked for again.
test('no fee goes to a treasury that is no address', async () => {
  const create = jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent');
  jest.spyOn(sdk.gasless, 'getEvmConfig').mockResolvedValue({ treasuryAddress: '0x12' });
  expect(await failureOf(send())).toMatchObject({
    message: 'Gas sponsorship fee configuration is unavailable.',
    safeToFallback: true,
  });
  // The failure has to come before an intent is asked for, so nothing is left open at the backend.
  expect(create).not.toHaveBeenCalled();
});

test.each([
  ['bsc', 'USDT'],
  ['base', 'USDC'],
  ['robinhood', 'USDG'],
] as const)(
  'a person without coins sends tokens on %s, and only the fee is missing',
  async (chain, symbol) => {
    const { asset } = tokenBySymbol(chain, symbol);
    mint(sandbox, chain, me, asset, 50_000n);
    // Minting the negative of the balance takes away all native coins, so the wallet couldn't pay
    // the network itself.
    mint(sandbox, chain, me, 'native', -balanceOf(sandbox, chain, me));
    const before = balanceOf(sandbox, chain, me, asset);
    const { treasuryAddress = '' } = await sdk.gasless.getEvmConfig();

    await executeGaslessTokenSend(sdk, chain, FRIEND, asset, 10_000n);
    expect(balanceOf(sandbox, chain, FRIEND, asset)).toBe(9_950n);
    expect(balanceOf(sandbox, chain, treasuryAddress, asset)).toBe(50n);
    // The account runs the sponsor's contract by now; the next send needs no authorization for it.
    await executeGaslessTokenSend(sdk, chain, FRIEND, asset, 10_000n, { feeTreatment: 'add' });
    // With "add" the fee comes on top of the amount: the friend gets the full 10,000, which makes
    // 9,950 + 10,000 = 19,950.
    expect(balanceOf(sandbox, chain, FRIEND, asset)).toBe(19_950n);
    // Half a percent of 199 is 0.995, which is rounded down to no fee at all: all 199 arrive,
    // 20,149 in total.
    await executeGaslessTokenSend(sdk, chain, FRIEND, asset, 199n);
    expect(balanceOf(sandbox, chain, FRIEND, asset)).toBe(20_149n);
    // Besides what the friend got, the wallet has lost two fees of 50: one taken out of the first
    // amount, one added to the second.
    expect(balanceOf(sandbox, chain, me, asset)).toBe(before - 20_149n - 100n);
    expect(balanceOf(sandbox, chain, me)).toBe(0n);
  },
);

test('a sponsor that is away is a safe reason to pay, and the paid way works after a sponsored one', async () => {
  await send();
  sandbox.faults.add({ kind: 'error', path: INTENTS, method: 'POST', status: 503, times: 3 });
  const error = await failureOf(send());
  expect(error).toMatchObject({
    message: 'Gas sponsorship is temporarily unavailable.',
    safeToFallback: true,
  });
  expect(canSafelyFallbackFromGasless(error)).toBe(true);
  // The paid way takes a decimal amount: this is 10,000 units of a token with 18 decimals. No app
  // fee is taken from it, so the friend has 9,950 + 10,000.
  await bnbService.sendToken('', FRIEND, '0.00000000000001', usdt);
  expect(received()).toBe(19_950n);
});

test('a build that names no sponsor signs nothing for one, whether the wallet runs its contract or not: people pay', async () => {
  await send();
  // Watched only after the first send, whose own signatures would otherwise count.
  const sign = jest.spyOn(MPCWalletConnector.getInstance(), 'signHash');
  // Empties the array in place, because gasless.ts holds the same array and looks at its length on
  // each call. The entries are kept to be put back.
  const known = (SPONSOR_CONTRACTS as string[]).splice(0);
  const isOffered = isGaslessEnabled('bsc');
  const error = await failureOf(send());
  const owner = noteSponsoredOwner();
  const intent = {
    intentId: 'i',
    ethSignedHash: `0x${'ab'.repeat(32)}`,
    needs7702: false,
  } as EvmSponsorshipIntent;
  // Goes straight to signing, with an intent that needs no authorization: the refusal must hold
  // there too, not only where the sponsored way is offered.
  const gate = await failureOf(signIntent(intent, owner));
  // The list is filled again before anything is expected. A failed expectation ahead of this would
  // leave it empty for the tests that follow.
  (SPONSOR_CONTRACTS as string[]).push(...known);
  expect([isOffered, isGaslessEnabled('bsc')]).toEqual([false, true]);
  expect(canSafelyFallbackFromGasless(error)).toBe(true);
  expect(gate).toMatchObject({ name: 'NotReviewedError' });
  expect(sign).not.toHaveBeenCalled();
  expect(received()).toBe(9_950n);
});

test('a preparation without an id has sent nothing, and nobody waits for it', async () => {
  // Taken before the spy is set. Looked up inside the mock, the method would be the mock itself,
  // and call itself without end.
  const create = sdk.gasless.createEvmSponsorshipIntent.bind(sdk.gasless);
  jest
    .spyOn(sdk.gasless, 'createEvmSponsorshipIntent')
    .mockImplementation(async (...request) => ({ ...(await create(...request)), intentId: '' }));
  expect(await failureOf(send())).toMatchObject({ safeToFallback: true });
});

// The columns are what is lost, the path, the method and how often. The third path fits the
// submission as well as reads, so three losses use up the submission and two of the three attempts
// in readBack; the last one gets through. The fourth path allows no further slash, which leaves
// the submission alone.
test.each<[string, string | RegExp, string, number]>([
  ['the preparation', /intents$/, 'POST', 1],
  ['the submission', /submissions$/, 'POST', 1],
  ['the submission and two read-backs', /intents\/.+/, '', 3],
  ['several statuses', /intents\/[^/]+$/, 'GET', 5],
])('when the answer to %s is lost, the money still moves exactly once', async (_, path, method, times) => {
  // An empty method in the table becomes undefined, so that the fault isn't tied to one method.
  sandbox.faults.add({ kind: 'lose-answer', path, method: method || undefined, times });
  await send();
  expect(received()).toBe(9_950n);
});

test('a sponsored transaction that no block takes is unknown: nobody may pay for it again', async () => {
  // The submission is taken and its hash is known, but it never confirms. submitAndConfirm then
  // follows it until its time is up.
  holdBlocks(sandbox, NETWORKS.bsc, true);
  const error = await failureOf(send());
  expect(error).toMatchObject({
    message: 'The sponsored transaction is still confirming.',
    safeToFallback: false,
  });
  expect(canSafelyFallbackFromGasless(error)).toBe(false);
  holdBlocks(sandbox, NETWORKS.bsc, false);
  // The hash in the error is that of the real transaction: once blocks are made again it confirms,
  // and a paid send in the meantime would have paid twice.
  await expect(bnbService.confirmTransaction(getPendingGaslessTxHash(error) ?? '')).resolves.toBe(true);
  expect(received()).toBe(9_950n);
});

test('a submission of which nothing is heard again is unknown, without a hash to wait for', async () => {
  // Requests still reach the backend, only their answers are lost, the one to the submission
  // included. So no hash is ever learned.
  sandbox.faults.add({ kind: 'lose-answer', path: /intents\/.+/, times: Number.POSITIVE_INFINITY });
  const error = await failureOf(send());
  expect(error).toMatchObject({
    message: 'The sponsorship submission result is still being reconciled.',
    safeToFallback: false,
    txHash: undefined,
  });
  // The money has moved although the sender was told that the result is unknown. This is why the
  // error must not allow a paid send.
  expect(received()).toBe(9_950n);
});

test('a call that the chain undoes is neither sent again nor paid for', async () => {
  // A selector followed by 192 zeros, which are three words of 32 bytes. What counts here is only
  // that the token contract undoes the call.
  const approveTooMuch = { to: usdt, data: `0x23b872dd${'0'.repeat(192)}` };
  const error = await failureOf(executeGaslessTransaction(sdk, 'bsc', approveTooMuch, anything));
  // needEffect throws this code when the receipt's status is not 1, and gives the hash along.
  expect(error).toMatchObject({ code: 'TRANSACTION_REVERTED', safeToFallback: false });
  expect(getPendingGaslessTxHash(error)).toMatch(/^0x/);
});

describe('while a payment that the wallet makes itself waits for its block', () => {
  /** The next one that is handed to the node gets its block so much later. */
  const mineLate = (lateMs: number) => {
    const ask = globalThis.fetch;
    globalThis.fetch = async (input, init) => {
      const { method, params } = JSON.parse(String(init?.body ?? '{}'));
      if (method !== 'eth_sendRawTransaction') return ask(input, init);
      // The former fetch is back before the answer is given, so just one transaction is late and
      // later ones go the usual way.
      globalThis.fetch = ask;
      return Response.json({
        jsonrpc: '2.0',
        id: 1,
        result: submit(sandbox, NETWORKS.bsc, params[0], lateMs),
      });
    };
  };

  test('the first sponsored one waits for that, too: else the network would do nothing, and call it a success', async () => {
    // Within the 6,000 ms that waitForTurn allows. It looks again after each 1,000 ms, and goes on
    // once the late payment has its block.
    mineLate(3000);
    await bnbService.sendBNB('', FRIEND, '0.001');
    await send();
    expect(received()).toBe(9_950n);
  });

  test('for long, nothing is signed for a sponsor, and people pay', async () => {
    // Far beyond those 6,000 ms: the number is still not the next one at the end, and waitForTurn
    // throws a StaleGaslessIntentError.
    mineLate(600_000);
    await bnbService.sendBNB('', FRIEND, '0.001');
    // Set after the wallet's own payment, which needs a signature too.
    const sign = jest.spyOn(MPCWalletConnector.getInstance(), 'signHash');
    expect(canSafelyFallbackFromGasless(await failureOf(send()))).toBe(true);
    expect(sign).not.toHaveBeenCalled();
  });

  test('a wallet that runs the sponsor’s contract already has no need to wait', async () => {
    // Makes the account run the contract. The next intent then has no authorization, and
    // waitForTurn returns at once, however late the payment in between is.
    await send();
    mineLate(600_000);
    await bnbService.sendBNB('', FRIEND, '0.001');
    await send();
    expect(received()).toBe(19_900n);
  });
});

test('the sponsor reads the coins of a call in one way, however they were written', async () => {
  const create = jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent');
  // Hex, decimal text, bigint and number all become decimal text; empty text, null and undefined
  // become "0". The friend ends up with 0 + 5 + 7 + 3 + 2 = 17 coins' smallest units.
  for (const value of ['0x0', '0x5', '7', 3n, 2, '', null, undefined]) {
    await executeGaslessTransaction(sdk, 'bsc', { to: FRIEND, value }, anything);
  }
  const values = create.mock.calls.map(([, [call]]) => call?.value);
  expect(values).toEqual(['0', '5', '7', '3', '2', '0', '0', '0']);
  expect(balanceOf(sandbox, 'bsc', FRIEND)).toBe(17n);
  for (const value of ['1.5', 1.5, Number.NaN, '-1', 'all']) {
    const error = await failureOf(executeGaslessTransaction(sdk, 'bsc', { to: FRIEND, value }, anything));
    expect(canSafelyFallbackFromGasless(error)).toBe(false);
  }
  // Eight come from the first loop. The fractions, the negative number and the words of the second
  // were turned down before an intent was asked for.
  expect(create).toHaveBeenCalledTimes(8);
});

test('a transaction that was once named may land, even if the backend no longer names it', async () => {
  const read = sdk.gasless.getEvmSponsorshipIntent.bind(sdk.gasless);
  // Only reads are changed. The answer to the submission still names the hash, and
  // submitAndConfirm carries it over into later states without one, so the FAILED state doesn't
  // allow a paid send.
  jest.spyOn(sdk.gasless, 'getEvmSponsorshipIntent').mockImplementation(async (intentId) => ({
    ...(await read(intentId)),
    status: 'FAILED',
    txHash: undefined,
  }));
  const error = await failureOf(send());
  expect(canSafelyFallbackFromGasless(error)).toBe(false);
  expect(getPendingGaslessTxHash(error)).toMatch(/^0x/);
  expect(received()).toBe(9_950n);
});

test('a wallet that moves on between preparation and submission gets one new intent', async () => {
  const submit = jest.spyOn(sdk.gasless, 'submitEvmSponsorshipIntent');
  submit.mockImplementationOnce(async (...submission) => {
    // The payment uses up the number that the authorization was made for, so the submission that
    // follows is stale.
    await bnbService.sendBNB('', FRIEND, '0.001');
    // This is the spy again, but its one-time behaviour is used up, so it runs the real method.
    // The call is recorded a second time with the same id, which is why ids are counted below, not
    // calls.
    return sdk.gasless.submitEvmSponsorshipIntent(...submission);
  });
  await send();
  expect(new Set(submit.mock.calls.map(([intentId]) => intentId)).size).toBe(2);
  expect(received()).toBe(9_950n);
});

test('nothing is sent to the zero address', async () => {
  // Forty zeros are a well-formed address, so a look at the form alone would let it through.
  const error = await failureOf(executeGaslessTokenSend(sdk, 'bsc', `0x${'0'.repeat(40)}`, usdt, 10_000n));
  expect(error.message).toBe('Invalid recipient address');
});

// IDEMPOTENCY_CONFLICT is not among the refusals that stateAfterFailure knows, so it reads the
// intent back directly. The other three make it look whether the intent is still PREPARED. Both
// ways find that the first copy was taken, and go on following it.
test.each([
  ['STALE_INTENT', 409],
  ['IDEMPOTENCY_CONFLICT', 409],
  ['INTENT_EXPIRED', 409],
  ['POLICY_REJECTED', 403],
])(
  'a submission that the network repeats pays once, though the second copy is refused: %s',
  async (code, status) => {
    const submit = jest.spyOn(sdk.gasless, 'submitEvmSponsorshipIntent');
    submit.mockImplementationOnce(async (...submission) => {
      await sdk.gasless.submitEvmSponsorshipIntent(...submission);
      throw new NuvraError('The request is refused.', code, status);
    });
    await send();
    expect(new Set(submit.mock.calls.map(([intentId]) => intentId)).size).toBe(1);
    expect(received()).toBe(9_950n);
  },
);

test('a submission names an authorization only when there is one', async () => {
  const request = jest.spyOn(globalThis, 'fetch');
  await send();
  await send();
  const submissions = request.mock.calls.filter(([address]) => String(address).endsWith('/submissions'));
  // Keys are compared, not values: an authorization that is present but null would fail here. The
  // first send brings the authorization, the second finds the contract in place.
  expect(submissions.map(([, init]) => Object.keys(JSON.parse(String(init?.body))))).toEqual([
    ['innerSignature', 'authorization'],
    ['innerSignature'],
  ]);
});

describe('whether a paid send may follow', () => {
  type Intent = Awaited<ReturnType<NuvraSDK['gasless']['getEvmSponsorshipIntent']>>;
  // Gives back a function, since the table below is built before there is a sandbox. The high
  // count makes repeated requests fail as well.
  const refuse = (code: string, path: RegExp, method: string) => () =>
    sandbox.faults.add({ kind: 'error', path, method, status: 409, body: { code, error: code }, times: 999 });
  // The submission never reaches the backend: the intent is only read, and the wanted end is laid
  // over it. So no money moves in these cases.
  const endAs = (state: Partial<Intent>) => () =>
    jest.spyOn(sdk.gasless, 'submitEvmSponsorshipIntent').mockImplementation(async (intentId) => ({
      ...(await sdk.gasless.getEvmSponsorshipIntent(intentId)),
      ...state,
    }));
  const prepareForAnotherWallet = () => {
    // The test has already set its counting spy on the instance. Taken from there, the method
    // would be that same spy and call itself, so it comes from the prototype.
    const create = GaslessService.prototype.createEvmSponsorshipIntent.bind(sdk.gasless);
    jest
      .spyOn(sdk.gasless, 'createEvmSponsorshipIntent')
      .mockImplementation(async (...request) => ({ ...(await create(...request)), userAddress: FRIEND }));
  };
  const turnStaleOnceTaken = () =>
    jest.spyOn(sdk.gasless, 'submitEvmSponsorshipIntent').mockImplementationOnce(async (...submission) => {
      const taken = await sdk.gasless.submitEvmSponsorshipIntent(...submission);
      // Added only once the submission is through, so just later requests are refused. These
      // failures leave the known state as it was, and the result stays open until the time is up.
      refuse('STALE_INTENT', /intents\/.+/, '')();
      return taken;
    });
  const away = { status: 'FAILED', errorCode: 'CHAIN_STATE_UNAVAILABLE' } as const;

  // Each row tells how the send is disturbed, whether a paid one may follow, how many intents were
  // asked for and what arrived. POLICY_REJECTED allows payment because the intent is still
  // PREPARED afterwards. EVM_SPONSORSHIP_UNAVAILABLE doesn't, as it is no known refusal and the
  // reads fail too. A FAILED state allows it only without a hash.
  test.each<[string, () => unknown, { mayPay: boolean; intents: number; received: bigint }]>([
    [
      'a definite refusal',
      refuse('POLICY_REJECTED', /submissions$/, 'POST'),
      { mayPay: true, intents: 1, received: 0n },
    ],
    [
      'a refusal that leaves open whether it was taken',
      refuse('EVM_SPONSORSHIP_UNAVAILABLE', /intents\/.+/, ''),
      { mayPay: false, intents: 1, received: 0n },
    ],
    ['a passing failure, after two fresh intents', endAs(away), { mayPay: true, intents: 3, received: 0n }],
    [
      'the same failure with a transaction',
      endAs({ ...away, txHash: `0x${'ab'.repeat(32)}` }),
      { mayPay: false, intents: 1, received: 0n },
    ],
    [
      'a submission that is stale twice',
      refuse('STALE_INTENT', /submissions$/, 'POST'),
      { mayPay: true, intents: 2, received: 0n },
    ],
    [
      'a refresh that says "stale" after the submission was taken',
      turnStaleOnceTaken,
      { mayPay: false, intents: 1, received: 9_950n },
    ],
    ['an intent for another wallet', prepareForAnotherWallet, { mayPay: true, intents: 1, received: 0n }],
  ])('%s', async (_, arrange, expected) => {
    const create = jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent');
    arrange();
    const mayPay = canSafelyFallbackFromGasless(await failureOf(send()));
    // The three belong together: in each row that lets people pay, nothing has been received.
    expect({ mayPay, intents: create.mock.calls.length, received: received() }).toEqual(expected);
  });
});

test('what another person started is never signed with the next one’s wallet', async () => {
  const create = sdk.gasless.createEvmSponsorshipIntent.bind(sdk.gasless);
  jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent').mockImplementation(async (...request) => {
    const intent = await create(...request);
    // The person leaves between preparation and signing, when the intent exists but the wallet it
    // was made for is no longer the current one.
    await signOut();
    return intent;
  });
  const error = await failureOf(send());
  expect(error.name).toBe('OwnerChangedError');
  // Paying instead is ruled out as well, since it would be done with whatever wallet is there by
  // then.
  expect(canSafelyFallbackFromGasless(error)).toBe(false);
});
