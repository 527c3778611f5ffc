/*
 * Runs the SDK's services against a sandbox and checks both what they send and what they refuse to
 * send. The first three tests are tables in which a call stands beside the request it must cause;
 * ids and signatures that the rows need are fetched before the table is built. The later tests
 * cover repeated writes, requests stopped before fetch, polling, and swap answers of odd shape.
 * Every test works on an SDK connected for it alone, so operations and keys are not shared between
 * tests.
 */
import { connectSdk } from '@sandbox/testing/connectedSdk';
import { signHashAs, signSolanaAs } from '@sandbox/testing/signAs.ts';
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { addressesOf } from '@sandbox/world/money/holdings.ts';
import { OwnerChangedError, provideSessionIdentity } from '@/core/session/owner';
import type { NuvraSDK } from '../NuvraSDK';
import type { ChainOperation } from './ChainPlatformService';
import { isCanonicalSolanaSignatureBase64 } from './GaslessService';
import type { SwapRequest } from './operationRequests';

/**
 * "as const" keeps 'native' a literal; widened to string it would no longer fit the kind of an
 * asset.
 */
const SOL = { chain: 'solana', kind: 'native' } as const;
const USDC = {
  chain: 'solana',
  kind: 'token',
  address: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v',
} as const;
const BASE_USDC = '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913';
const BASE_ETH = '0xeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee';
const FRIEND = `0x${'1'.repeat(40)}`;

/**
 * The refusal tests spread one damaged field over this request, so all its other fields must stay
 * valid, or a case would be refused for the wrong reason. It names no transport, which
 * prepareSolanaSwap accepts and prepareSwap does not.
 */
const swap: SwapRequest = {
  inputAsset: SOL,
  outputAsset: USDC,
  inputAmountRaw: '1000000000',
  slippageBps: 50,
  clientQuoteFingerprint: 'quote',
};
/**
 * Both assets are replaced, not just one, because each must lie on the chain of the swap. Unlike
 * on Solana, the transport has to be named here.
 */
const baseSwap: SwapRequest = {
  ...swap,
  inputAsset: { chain: 'base', kind: 'token', address: BASE_USDC },
  outputAsset: { chain: 'base', kind: 'native' },
  inputAmountRaw: '5000000',
  transport: 'sponsored',
};
/**
 * The balance test subtracts this same amount as 5_000_000, so the two numbers must change
 * together.
 */
const transfer = {
  asset: USDC,
  recipient: 'US517G5965aydkZ46HS38QLi7UQiSojurfbQfKCELFx',
  amountRaw: '5000000',
};
const bridge = {
  originChainId: 8453,
  destinationChainId: 137,
  originCurrency: BASE_USDC,
  destinationCurrency: '0xc011a7e12a19f7b1f670d46f03b03f3342e82dfb',
  inputAmountRaw: '20000000',
  minimumOutputAmountRaw: '19000000',
  recipient: FRIEND,
};
/**
 * refundTo is needed for the deposit address quote, which is refused when it is empty.
 */
const quoteRequest = { ...bridge, amount: '20000000', user: FRIEND, refundTo: FRIEND };
const calls = [{ to: FRIEND, data: '0x', value: '1000' }];
/**
 * The prefix and 65 pairs of digits make 132 characters; the damaged forms below are cut from this
 * one.
 */
const SIGNATURE = `0x${'Ab'.repeat(65)}`;
/**
 * 64 bytes take 88 characters in padded Base64: 85 + 1 + 2. The last character before the padding
 * carries only two bits of data, and Q leaves its four spare bits at zero.
 */
const SOLANA_SIGNATURE = `${'A'.repeat(85)}Q==`;
const signed = { signedTransaction: 'AQ==' };

// Both operations are prepared and signed before the table, since the submission rows need their
// ids and transactions. Their keys, 'first' and 'second', differ from the keys 'a' to 'f' in the
// rows, so no row counts as a repeat of the preparation.
test('every operation of the chain platform reaches its route', async () => {
  const { sdk, sandbox, person, expectRequests } = await connectSdk();
  const { chainPlatform } = sdk;
  const sign = ({ transaction }: ChainOperation) => ({
    signedTransaction: signSolanaAs(sandbox, person.id, transaction?.base64 ?? '').signedTransactionBase64,
  });
  const preparedSwap = await chainPlatform.prepareSolanaSwap(swap, 'first');
  const preparedTransfer = await chainPlatform.prepareSolanaTransfer(transfer, 'second');
  const { operationId: first } = preparedSwap;
  const { operationId: second } = preparedTransfer;
  const signedSwap = sign(preparedSwap);
  const signedTransfer = sign(preparedTransfer);
  // submitSwap and submitOperationStep share this path: the first names no step and still lands on
  // "transaction".
  const steps = (id: string) => `POST /v2/operations/${id}/steps/transaction/submissions`;
  // A row holds the call, the method and path, and where they matter the body and the key header.
  // Asking for fresh data without a chain adds nothing to the path; together with a chain it gives
  // chain=base&fresh=true.
  await expectRequests([
    [() => chainPlatform.getChains(), 'GET /v2/chains'],
    [() => chainPlatform.getPortfolio(), 'GET /v2/portfolio'],
    [() => chainPlatform.getPortfolio({ fresh: true }), 'GET /v2/portfolio'],
    [
      () => chainPlatform.getPortfolio({ chain: 'base', fresh: true }),
      'GET /v2/portfolio?chain=base&fresh=true',
    ],
    [() => chainPlatform.getActivity({ chain: 'solana' }), 'GET /v2/activity?chain=solana'],
    [() => chainPlatform.getOperation(first), `GET /v2/operations/${first}`],
    [
      () => chainPlatform.prepareSolanaSwap(swap, 'a'),
      'POST /v2/operations/solana/swaps',
      swap,
      'Idempotency-Key: a',
    ],
    [
      () => chainPlatform.prepareSwap('base', baseSwap, 'b'),
      'POST /v2/operations/base/swaps',
      baseSwap,
      'Idempotency-Key: b',
    ],
    [
      () => chainPlatform.prepareSolanaTransfer(transfer, 'c'),
      'POST /v2/operations/solana/transfers',
      transfer,
      'Idempotency-Key: c',
    ],
    [
      () => chainPlatform.prepareRelayBridge(bridge, 'd'),
      'POST /v2/operations/relay/bridges',
      bridge,
      'Idempotency-Key: d',
    ],
    [() => chainPlatform.submitSwap(first, signedSwap, 'e'), steps(first), signedSwap, 'Idempotency-Key: e'],
    [
      () => chainPlatform.submitOperationStep(second, 'transaction', signedTransfer, 'f'),
      steps(second),
      signedTransfer,
      'Idempotency-Key: f',
    ],
  ]);
});

// The quote and the prepared swap come before the table because later rows need the ids they
// return.
test('every operation of bridge, refund and swap reaches its route', async () => {
  const { sdk, sandbox, person, expectRequests } = await connectSdk();
  steerHabits(sandbox, []);
  const { solana } = addressesOf(sandbox, person.id);
  // The services get other names here because bridge and swap already name the request fixtures of
  // this file.
  const { bridge: relay, refund, swap: swaps } = sdk;
  // The status row asks for an id that a quote has really returned, taken from the first of its
  // steps.
  const { steps } = (await relay.getQuote(quoteRequest)) as { steps: [{ requestId: string }] };
  const [{ requestId }] = steps;
  const swapRequest = { chain: 'base', inputToken: BASE_USDC, outputToken: BASE_ETH, amount: '7000000' };
  // The answer's intentId is optional, so the default keeps it a string for the rows below. The
  // one id serves three of them: finalizing, executing, where it travels as requestId, and the
  // order status.
  const { intentId = '' } = await swaps.prepareInstantSwap(swapRequest);
  const claim = { chainId: 8453, currency: BASE_USDC, recipient: FRIEND };
  // The same request is wrapped under swapRequest for getUnifiedSwap and under swapData for
  // prepareInstantSwap. The two allowance rows differ only in the amount: '5' appears in the
  // query, an empty text removes the parameter.
  await expectRequests([
    [() => relay.getQuote(quoteRequest), 'POST /relay/quote', quoteRequest],
    [() => relay.getChains(), 'GET /relay/chains'],
    [() => relay.getCurrencies({ term: 'usdc' }), 'POST /relay/currencies', { term: 'usdc' }],
    [() => relay.getDepositAddressQuote(quoteRequest), 'POST /relay/deposit-address-quote', quoteRequest],
    [() => relay.getStatus(requestId), `GET /relay/status/${requestId}`],
    [() => relay.getAppFeeBalances(FRIEND), `GET /relay/app-fees/${FRIEND}/balances`],
    [() => relay.claimAppFees(FRIEND, claim), `POST /relay/app-fees/${FRIEND}/claim`, claim],
    [() => refund.prepareRefund(solana), 'POST /solana/refund/prepare', { userPubkey: solana }],
    [
      () => swaps.getTokenAllowance(FRIEND, BASE_USDC, 'base', '5'),
      `GET /allowance?ownerAddress=${FRIEND}&tokenAddress=${BASE_USDC}&chainID=base&amount=5`,
    ],
    [
      () => swaps.getTokenAllowance(FRIEND, BASE_USDC, 'base', ''),
      `GET /allowance?ownerAddress=${FRIEND}&tokenAddress=${BASE_USDC}&chainID=base`,
    ],
    [() => swaps.getUnifiedSwap(swapRequest), 'POST /getUnifiedSwap', { swapRequest }],
    [() => swaps.prepareInstantSwap(swapRequest), 'POST /prepareInstantSwap', { swapData: swapRequest }],
    [() => swaps.finalizeInstantSwap({ intentId }), 'POST /finalizeInstantSwap', { swapData: { intentId } }],
    [
      () => swaps.executeSwap('AQ==', intentId),
      'POST /swap/solana/execute',
      { signedTransaction: 'AQ==', requestId: intentId },
    ],
    [() => swaps.getUniswapOrderStatus(intentId), `GET /robinhood/uniswap/orders/${intentId}`],
  ]);
});

// Intents are created first, then their hashes are signed, and only then can the rows submit them.
test('every operation of sponsorship reaches its route', async () => {
  const { sdk, sandbox, person, expectRequests } = await connectSdk();
  const { gasless } = sdk;
  // The hashes in the answers are not typed as hex, so the cast settles the type only; it checks
  // nothing.
  const sign = (hash: unknown) => signHashAs(sandbox, person.id, String(hash) as `0x${string}`);
  const transaction = await sdk.chainPlatform.prepareSolanaTransfer(transfer, 'transfer');
  const { signedTransactionBase64 } = signSolanaAs(sandbox, person.id, transaction.transaction?.base64 ?? '');
  // The key 'first' is used again for the Solana intent on the next line; the two kinds of intent
  // do not share their keys.
  const evm = await gasless.createEvmSponsorshipIntent(8453, calls, 'token_send', 'first');
  const solana = await gasless.createSolanaSponsorshipIntent({ kind: 'transfer' }, 'first');
  // authorizationData may be absent by type, and the zeros only let the destructuring compile.
  const { chainId, contractAddress, nonce } = evm.authorizationData ?? {
    chainId: 0,
    contractAddress: '',
    nonce: 0,
  };
  // This signature covers authHash and becomes the authorization; the inner signature further down
  // covers ethSignedHash. They cannot stand in for each other.
  const leave = sign(evm.authHash);
  // Splits the 65-byte signature by its characters: 0 to 66 are the prefix and the 64 digits of r,
  // 66 to 130 are the 64 digits of s, which needs a prefix of its own. The last two digits are the
  // recovery value: 1b, which is 27, gives parity 0, and otherwise it is 1.
  const authorization = {
    chainId,
    contractAddress,
    nonce,
    r: leave.slice(0, 66),
    s: `0x${leave.slice(66, 130)}`,
    yParity: leave.endsWith('1b') ? 0 : 1,
  } as const;
  const evmPath = `/v2/evm-sponsorship/intents/${evm.intentId}`;
  const solanaPath = `/v2/solana-sponsorship/intents/${solana.intentId}`;
  const innerSignature = sign(evm.ethSignedHash);
  // Shared by three bodies: creating an intent sends it as it is, while prepare and relay add
  // userAddress.
  const request = { chainId: 8453, calls, txType: 'swap' };
  // Submitting an EVM intent appears twice, because its key is optional: once without one and once
  // with 'b'. The Solana intent's argument is sent wrapped under operation.
  await expectRequests([
    [() => gasless.getEvmSponsorshipCapabilities(), 'GET /v2/evm-sponsorship/capabilities'],
    [
      () => gasless.createEvmSponsorshipIntent(8453, calls, 'swap', 'a'),
      'POST /v2/evm-sponsorship/intents',
      request,
      'Idempotency-Key: a',
    ],
    [() => gasless.getEvmSponsorshipIntent(evm.intentId), `GET ${evmPath}`],
    [
      () => gasless.submitEvmSponsorshipIntent(evm.intentId, innerSignature, authorization),
      `POST ${evmPath}/submissions`,
      { innerSignature, authorization },
    ],
    [
      () => gasless.submitEvmSponsorshipIntent(evm.intentId, innerSignature, authorization, 'b'),
      `POST ${evmPath}/submissions`,
      { innerSignature, authorization },
      'Idempotency-Key: b',
    ],
    [() => gasless.getSolanaSponsorshipCapabilities(), 'GET /v2/solana-sponsorship/capabilities'],
    [
      () => gasless.createSolanaSponsorshipIntent({ kind: 'transfer' }, 'c'),
      'POST /v2/solana-sponsorship/intents',
      { operation: { kind: 'transfer' } },
      'Idempotency-Key: c',
    ],
    [() => gasless.getSolanaSponsorshipIntent(solana.intentId), `GET ${solanaPath}`],
    [
      () => gasless.submitSolanaSponsorshipIntent(solana.intentId, SOLANA_SIGNATURE),
      `POST ${solanaPath}/submissions`,
      { userSignatureBase64: SOLANA_SIGNATURE },
    ],
    [
      () => gasless.prepare(FRIEND, 8453, calls, 'swap'),
      'POST /gasless/prepare',
      { userAddress: FRIEND, ...request },
    ],
    [() => gasless.getEvmConfig(), 'GET /gasless/evm/config'],
    [() => gasless.getMoonPaySolanaConfig(), 'GET /gasless/solana/moonpay/config'],
    [
      () => gasless.relayMoonPaySolana(signedTransactionBase64, 'order'),
      'POST /gasless/solana/moonpay/relay',
      { transactionBase64: signedTransactionBase64, transactionId: 'order' },
    ],
  ]);
  // relay needs a signature over the hash that prepare returns, so this call runs by itself and
  // relay gets a table of its own.
  const old = (await gasless.prepare(FRIEND, 8453, calls, 'swap')) as { ethSignedHash: string };
  const signature = sign(old.ethSignedHash);
  await expectRequests([
    [
      () => gasless.relay(FRIEND, 8453, calls, signature, 'swap', authorization),
      'POST /gasless/relay',
      { userAddress: FRIEND, ...request, innerSignature: signature, authorization },
    ],
  ]);
});

test('a prepared write moves the balances once, whatever is repeated', async () => {
  // The clock stands still until the test moves it, so the time a run takes cannot change the
  // state of an operation. It is replaced before the SDK connects, which puts the whole test on
  // one clock.
  let now = Date.UTC(2026, 0, 1);
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  const { sdk, sandbox, person } = await connectSdk();
  const { chainPlatform } = sdk;
  // Asks for the portfolio anew on each call, so a later reading shows what a submission changed.
  // Only Solana is requested, hence the first snapshot.
  const usdc = async () => {
    const { snapshots } = (await chainPlatform.getPortfolio({ chain: 'solana' })) as {
      snapshots: { holdings: { symbol: string; quantity: { raw: string } }[] }[];
    };
    return snapshots[0]?.holdings.find(({ symbol }) => symbol === 'USDC')?.quantity.raw;
  };
  const before = Number(await usdc());
  const prepared = await chainPlatform.prepareSolanaTransfer(transfer, 'key');
  expect(prepared).toMatchObject({ state: 'PREPARED', transaction: { base64: expect.any(String) } });
  const { base64 = '', quoteFingerprint } = prepared.transaction ?? {};
  const signedTransaction = signSolanaAs(sandbox, person.id, base64).signedTransactionBase64;
  // The fingerprint from the prepared transaction goes back with the signature, which ties the
  // submission to that preparation.
  const body = { signedTransaction, quoteFingerprint };
  // Body and key are the same both times, and the second answer must look like the first instead
  // of failing.
  for (let time = 0; time < 2; time++) {
    expect(await chainPlatform.submitSwap(prepared.operationId, body, 'key:submit')).toMatchObject({
      state: 'SUBMITTED',
      transactionHash: expect.any(String),
    });
  }
  // Two submissions of 5000000 must cost 5000000, not 10000000.
  expect(Number(await usdc())).toBe(before - 5_000_000);
  // Ten seconds later the same key and body bring back the first operation, by now finalized,
  // rather than prepare a second one.
  now += 10_000;
  expect(await chainPlatform.prepareSolanaTransfer(transfer, 'key')).toMatchObject({
    operationId: prepared.operationId,
    state: 'FINALIZED',
  });
  // A key belongs to the body it was first used with: the same key with an amount of '6' is a
  // conflict, not a repeat.
  await expect(
    chainPlatform.prepareSolanaTransfer({ ...transfer, amountRaw: '6' }, 'key'),
  ).rejects.toMatchObject({
    code: 'IDEMPOTENCY_CONFLICT',
    status: 409,
  });
  // Without this the standing clock would remain for the tests that follow, polling among them.
  jest.restoreAllMocks();
});

describe('requests that are refused before anything is sent', () => {
  let sdk: NuvraSDK;
  beforeEach(async () => {
    sdk = (await connectSdk()).sdk;
  });
  // Takes a function rather than a promise, so that fetch is watched before the call starts. The
  // requests made while connecting are over by then and do not count. The call has to reject; an
  // error thrown at once would fail the test. Restoring the spy lets a test use this helper
  // several times, each time with a fresh count.
  const refuses = async (call: () => Promise<unknown>, message: string) => {
    const send = jest.spyOn(globalThis, 'fetch');
    await expect(call()).rejects.toMatchObject({ code: 'INVALID_PARAMETER', status: 400, message });
    expect(send).not.toHaveBeenCalled();
    send.mockRestore();
  };

  const SWAP = 'The swap preparation request is invalid';
  // Each row damages one field of a valid swap. 10001 is one step beyond the highest slippage, and
  // a native coin is refused for having an address even when that address is empty.
  test.each<[string, object]>([
    ['a leading zero', { inputAmountRaw: '01' }],
    ['an amount that is a number', { inputAmountRaw: 5 }],
    ['a coin with an address', { inputAsset: { ...SOL, address: '' } }],
    ['a token without an address', { inputAsset: { ...USDC, address: '' } }],
    ['an asset of another chain', { inputAsset: { chain: 'base', kind: 'native' } }],
    ['10001 points of slippage', { slippageBps: 10001 }],
    ['half a point of slippage', { slippageBps: 2.5 }],
    ['negative slippage', { slippageBps: -1 }],
    ['a sponsor', { transport: 'sponsored' }],
    ['an unknown capability', { clientCapabilities: { sponsoredOutputAtaSetup: 'v2' } }],
    ['no fingerprint', { clientQuoteFingerprint: '' }],
  ])('a Solana swap with %s', async (_, changes) => {
    // The cast is needed because several rows break the type on purpose, such as an amount given
    // as a number.
    const damaged = { ...swap, ...changes } as SwapRequest;
    await refuses(() => sdk.chainPlatform.prepareSolanaSwap(damaged, 'key'), SWAP);
  });

  test('swaps by chain', async () => {
    // The request is the one prepareSolanaSwap accepts; here it fails for lack of a transport.
    await refuses(() => sdk.chainPlatform.prepareSwap('solana', swap, 'key'), SWAP);
    await refuses(
      () => sdk.chainPlatform.prepareSwap('base', { ...baseSwap, transport: undefined }, 'key'),
      SWAP,
    );
    // Automatic slippage is reserved for Solana, so only the chain makes this value wrong.
    await refuses(
      () => sdk.chainPlatform.prepareSwap('base', { ...baseSwap, slippageBps: 'auto' }, 'key'),
      SWAP,
    );
    // The counterpart to the refusals above: with a transport named, automatic slippage passes on
    // Solana.
    const auto = { ...swap, slippageBps: 'auto', transport: 'user-paid' } as const;
    await expect(sdk.chainPlatform.prepareSwap('solana', auto, 'auto')).resolves.toBeDefined();
  });

  // sendMax excludes an amount, and without sendMax an amount above zero is required. The first
  // row keeps the fixture's amountRaw, so it asks for both.
  test.each<[string, object]>([
    ['both an amount and everything', { sendMax: true }],
    ['neither', { amountRaw: undefined }],
    ['nothing', { amountRaw: '0' }],
    ['a leading zero', { amountRaw: '05' }],
    ['no recipient', { recipient: '' }],
  ])('a Solana transfer with %s', async (_, changes) => {
    const damaged = { ...transfer, ...changes } as typeof transfer;
    const message = 'The Solana transfer preparation request is invalid';
    await refuses(() => sdk.chainPlatform.prepareSolanaTransfer(damaged, 'key'), message);
  });

  // '8453' is not converted to a number, and 129 characters are one more than a recipient may
  // have.
  test.each<[string, object]>([
    ['a chain id as text', { originChainId: '8453' }],
    ['no amount', { inputAmountRaw: '0' }],
    ['too long a recipient', { recipient: 'x'.repeat(129) }],
  ])('a bridge with %s', async (_, changes) => {
    const damaged = { ...bridge, ...changes } as typeof bridge;
    const message = 'The Relay bridge preparation request is invalid';
    await refuses(() => sdk.chainPlatform.prepareRelayBridge(damaged, 'key'), message);
  });

  test('keys, submissions and missing ids', async () => {
    const KEY = 'idempotencyKey must be 1-128 safe header characters';
    // The amount is wrong as well, yet the error below is about the key: the key is checked before
    // the request.
    const bad = { ...swap, inputAmountRaw: '01' };
    for (const key of ['', 'a b', 'a/b', 'x'.repeat(129)]) {
      await refuses(() => sdk.chainPlatform.prepareSolanaSwap(bad, key), KEY);
    }
    // The default key is valid, so a case that leaves it out fails on its body alone.
    const submits = (body: typeof signed & { quoteFingerprint?: string }, message: string, key = 'key') =>
      refuses(() => sdk.chainPlatform.submitSwap('id', body, key), message);
    // When submitting, an empty key is reported as missing, together with the ids, and not as
    // malformed.
    await submits(signed, 'operationId, stepId and idempotencyKey are required', '');
    await submits({ signedTransaction: '' }, 'signedTransaction is required');
    const fingerprint = 'quoteFingerprint must be a canonical server fingerprint';
    // 64 hex digits, but in upper case, are not accepted as a fingerprint.
    await submits({ ...signed, quoteFingerprint: 'AB'.repeat(32) }, fingerprint);

    await refuses(() => sdk.chainPlatform.getOperation(''), 'operationId is required');
    await refuses(() => sdk.bridge.getStatus(''), 'requestId is required to fetch Relay status');
    await refuses(() => sdk.bridge.pollStatus(''), 'requestId is required to poll Relay status');
    await refuses(
      () => sdk.bridge.getDepositAddressQuote({ refundTo: '' }),
      'refundTo is required for deposit address quotes',
    );
    // One empty field is enough, though the message names all three.
    await refuses(
      () => sdk.bridge.claimAppFees('0x1', { chainId: 1, currency: '', recipient: '0x1' }),
      'chainId, currency and recipient are required to claim app fees',
    );
  });

  test('signatures that are not in their one form', async () => {
    const EVM = 'EVM sponsorship requires a canonical 65-byte hex signature.';
    // In turn: a prefix in upper case, one byte too few and one byte too many.
    for (const damaged of [SIGNATURE.replace('0x', '0X'), SIGNATURE.slice(0, -2), `${SIGNATURE}00`]) {
      await expect(sdk.gasless.submitEvmSponsorshipIntent('id', damaged)).rejects.toThrow(EVM);
    }
    // An empty key counts as given and is refused, whereas leaving the key out is allowed.
    for (const key of ['', 'x'.repeat(129)]) {
      await expect(sdk.gasless.submitEvmSponsorshipIntent('id', SIGNATURE, null, key)).rejects.toThrow(
        'EVM sponsorship submission requires a valid idempotency key.',
      );
    }
    expect(isCanonicalSolanaSignatureBase64(SOLANA_SIGNATURE)).toBe(true);
    // R in place of Q sets a spare bit, so the text would decode to the same bytes in a second
    // spelling. The cut at 86 removes just the padding, and '-' belongs to the URL alphabet of
    // Base64.
    const damaged = [
      SOLANA_SIGNATURE.replace('Q=', 'R='),
      SOLANA_SIGNATURE.slice(0, 86),
      SOLANA_SIGNATURE.replace('A', '-'),
    ];
    for (const signature of damaged) {
      await expect(sdk.gasless.submitSolanaSponsorshipIntent('id', signature)).rejects.toThrow(
        'Solana sponsorship requires a canonical padded Base64 64-byte signature.',
      );
    }
  });
});

test('polling reads at least once and stops at the first settled status', async () => {
  const { sdk } = await connectSdk();
  // Each read takes one status from the front, so the list also records how far polling got.
  const statuses = ['waiting', 'pending', 'refunded', 'success'];
  const read = jest
    .spyOn(sdk.bridge, 'getStatus')
    .mockImplementation(async () => ({ status: statuses.shift() ?? '' }));
  // With no time at all one read still happens, and its unsettled status is returned instead of an
  // error.
  expect(await sdk.bridge.pollStatus('id', { timeoutMs: 0 })).toEqual({ status: 'waiting' });
  expect(read).toHaveBeenCalledTimes(1);
  // This poll reads 'pending', then 'refunded', and leaves 'success' unread: with the read before,
  // three in total.
  expect(await sdk.bridge.pollStatus('id', { intervalMs: 0, timeoutMs: 5000 })).toEqual({
    status: 'refunded',
  });
  expect(read).toHaveBeenCalledTimes(3);
});

test('polling ends with the person who asked', async () => {
  const { sdk } = await connectSdk();
  let subject = 'ada';
  // The identity is asked for through a function, so changing subject later changes who is signed
  // in.
  provideSessionIdentity(() => ({ subject, generation: 0 }));
  const read = jest.spyOn(sdk.bridge, 'getStatus').mockResolvedValue({ status: 'pending' });
  const polling = sdk.bridge.pollStatus('id', { intervalMs: 20 });
  // The person changes during the 20 ms pause after the first read. Polling must notice this
  // before it reads again, which is why the count stays at one.
  setTimeout(() => {
    subject = 'eve';
  });
  await expect(polling).rejects.toThrow(OwnerChangedError);
  expect(read).toHaveBeenCalledTimes(1);
});

test('swap answers of odd shape get their plainest reading', async () => {
  const { sdk } = await connectSdk();
  const answer = jest.spyOn(sdk.swap, 'get');
  const allowance = () => sdk.swap.getTokenAllowance('a', 'b', 'base');
  // cancel has no data and gasFee is a number, so both keys vanish, while the null approval is
  // kept.
  answer.mockResolvedValueOnce({ allowance: 5, approval: null, cancel: { to: '0x1' }, gasFee: 3 });
  expect(await allowance()).toEqual({ allowance: '5', spender: null, success: true, approval: null });
  // 2 ** 80 as plain text would be 1.2089258196146292e+24; the expected amount has all 25 digits.
  answer.mockResolvedValueOnce({
    allowance: 2 ** 80,
    approval: { to: '0x1', data: '0x', value: 7, chainId: 1 },
  });
  expect(await allowance()).toMatchObject({
    allowance: '1208925819614629174706176',
    approval: { to: '0x1', data: '0x', chainId: 1 },
  });

  const post = jest.spyOn(sdk.swap, 'post');
  // With two different ids, each stays where it was: the body's on top, the other inside tx.
  post.mockResolvedValueOnce({ tx: { intentId: 'tx' }, intentId: 'body', other: 1 });
  expect(await sdk.swap.getUnifiedSwap({})).toEqual({ tx: { intentId: 'tx' }, intentId: 'body', other: 1 });
  // The id is found in metadata and copied both to the top and into the transaction. The null
  // quote becomes undefined, which toEqual treats as absent.
  post.mockResolvedValueOnce({ metadata: { intentId: 'meta' }, transaction: { data: 1 }, quote: null });
  expect(await sdk.swap.prepareInstantSwap({})).toEqual({
    intentId: 'meta',
    metadata: { intentId: 'meta' },
    transaction: { data: 1, intentId: 'meta' },
  });
  post.mockResolvedValueOnce({ intentId: 'body', transaction: 'AQ==' });
  expect(await sdk.swap.prepareInstantSwap({})).toEqual({ intentId: 'body', transaction: 'AQ==' });
});
