import { findTransaction, holdBlocks, isMined } from '@sandbox/world/chains/evm/chain.ts';
import { deploy, Revert } from '@sandbox/world/chains/evm/contracts.ts';
import { type EvmChainName, NETWORKS } from '@sandbox/world/chains/evm/networks.ts';
import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { anything } from '@test/anything';
import { startFastClock } from '@test/clock';
import { signOut } from '@/core/session';
import { signInWithWallets } from '@/core/wallet/signedIn.fixture';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { formatRawAmount } from '../decimalAmounts';
import { type ChainGasData, gasService } from '../gasService';
import { TransactionOutcomeError } from '../outcome';
import { MULTICALL3 } from './abi';
import { baseChainService } from './BaseChainService';
import { bnbService } from './BnbService';
import type { EvmChainService } from './EvmChainService';
import { getWalletOnlyEvmService, robinhoodService } from './EvmWalletOnlyService';
import { polygonService } from './PolygonService';

const FRIEND = '0x1111111111111111111111111111111111111111';
const arbitrum = getWalletOnlyEvmService('arbitrum');

let sandbox: ConnectedSandbox;
let me: string;

let clock: ReturnType<typeof startFastClock>;

beforeEach(async () => {
  clock = startFastClock();
  sandbox = connectSandbox();
  ({ evm: me } = await signInWithWallets(sandbox));
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
  jest.restoreAllMocks();
});

/** What the network took for a transaction. */
function feeOf(chain: EvmChainName, hash: string): bigint {
  const found = findTransaction(sandbox, NETWORKS[chain], hash);
  if (!found || !isMined(found)) throw new Error(`${hash} is not mined`);
  expect(found.status).toBe(1);
  return found.gasUsed * found.gasPrice;
}

const CHAINS: [
  chain: EvmChainName,
  service: EvmChainService,
  send: (to: string, amount: string) => Promise<string>,
  token: string,
  amount: string,
  units: bigint,
][] = [
  ['bsc', bnbService, (to, amount) => bnbService.sendBNB('', to, amount), 'USDT', '1.5', 15n * 10n ** 17n],
  [
    'base',
    baseChainService,
    (to, amount) => baseChainService.sendNative('', to, amount),
    'USDC',
    '1.5',
    1500000n,
  ],
  [
    'polygon',
    polygonService,
    (to, amount) => polygonService.sendMATIC('', to, amount),
    'USDC.e',
    '0.000001',
    1n,
  ],
  [
    'robinhood',
    robinhoodService,
    (to, amount) => robinhoodService.sendNative('', to, amount),
    'USDG',
    '2',
    2_000_000n,
  ],
  ['arbitrum', arbitrum, (to, amount) => arbitrum.sendNative('', to, amount), 'USDC', '1.5', 1500000n],
];

test.each(CHAINS)('coins and tokens move on %s, by exactly the amount and the fee', async (...row) => {
  const [chain, service, send, symbol, amount, units] = row;
  const { asset } = tokenBySymbol(chain, symbol);
  mint(sandbox, chain, me, asset, 5n * 10n ** 18n);
  const coins = balanceOf(sandbox, chain, me);
  const tokens = balanceOf(sandbox, chain, me, asset);

  const coinFee = feeOf(chain, await send(FRIEND, '0.001'));
  expect(balanceOf(sandbox, chain, FRIEND)).toBe(10n ** 15n);
  expect(balanceOf(sandbox, chain, me)).toBe(coins - 10n ** 15n - coinFee);

  const tokenFee = feeOf(chain, await service.sendToken('', FRIEND, amount, asset));
  expect(balanceOf(sandbox, chain, FRIEND, asset)).toBe(units);
  expect(balanceOf(sandbox, chain, me, asset)).toBe(tokens - units);
  expect(balanceOf(sandbox, chain, me)).toBe(coins - 10n ** 15n - coinFee - tokenFee);
});

describe('balances', () => {
  /** Counts what the node is asked, and loses the answers that the test names. */
  const watch = (isLost: (request: string) => boolean) => {
    const send = globalThis.fetch;
    const asked: string[] = [];
    globalThis.fetch = async (input, init) => {
      const request = String(init?.body).toLowerCase();
      asked.push(request);
      if (isLost(request)) throw new TypeError('Lost');
      return send(input, init);
    };
    return asked;
  };
  const read = async () => {
    const { pol, usdce, usdc } = await polygonService.getAllBalances(me);
    const { native, tokens } = await arbitrum.getAllBalances(me);
    const dollars = tokens[tokenBySymbol('arbitrum', 'USDC').asset];
    return [pol, usdc, usdce, native, dollars];
  };
  const all = [5n * 10n ** 18n, 0n, 20_000_000n, 8n * 10n ** 15n, 30_000_000n];

  test('come with one question to each chain', async () => {
    const asked = watch(() => false);
    expect(await read()).toEqual(all);
    expect(asked).toHaveLength(2);
  });

  test('are read one by one when the batch fails', async () => {
    watch((request) => request.includes(MULTICALL3.toLowerCase()));
    expect(await read()).toEqual(all);
  });

  test('that nobody can read are not called empty', async () => {
    watch(() => true);
    await expect(polygonService.getAllBalances(me)).rejects.toThrow('Lost');
    await expect(arbitrum.getAllBalances(me)).rejects.toThrow('Lost');
  });

  test('cash that could not be read is not called none, even when other tokens were read', async () => {
    expect(await polygonService.getCashBalances(me)).toEqual({
      pusd: expect.any(BigInt),
      usdce: 20_000_000n,
    });
    const { asset } = tokenBySymbol('polygon', 'pUSD');
    watch((request) => [MULTICALL3, asset].some((address) => request.includes(address.toLowerCase())));
    await expect(polygonService.getAllBalances(me)).rejects.toThrow('Lost');
    await expect(polygonService.getCashBalances(me)).rejects.toThrow('Lost');
  });
});

test.each([
  ['bsc', bnbService],
  ['base', baseChainService],
] as const)(
  'all coins can be sent on %s, however little the backend keeps back for the fee',
  async (chain, service) => {
    jest.spyOn(gasService, 'getChainGas').mockResolvedValue({ recommendedReserve: 1e-7 } as ChainGasData);
    const fee = BigInt(Math.ceil((await service.estimateTransactionFee(me, FRIEND, 0n)) * 1e18));
    const most = balanceOf(sandbox, chain, me) - fee;
    await service.sendBNB('', FRIEND, formatRawAmount(String(most), 18));
    expect(balanceOf(sandbox, chain, FRIEND)).toBe(most);
  },
);

test('a call that needs an approval waits until every node knows of that', async () => {
  const token = tokenBySymbol('base', 'USDC').asset;
  const call = { to: FRIEND, data: '0x12345678' };
  await baseChainService.sendTransaction(
    null,
    await baseChainService.getApproveData(token, 5n, FRIEND),
    anything,
    0,
  );
  const send = globalThis.fetch;
  let refusals = 3;
  globalThis.fetch = async (input, init) => {
    const isEarly = String(init?.body).includes('eth_estimateGas') && refusals-- > 0;
    const error = { code: 3, message: 'execution reverted: ERC20: transfer amount exceeds allowance' };
    return isEarly ? Response.json({ jsonrpc: '2.0', id: 1, error }) : send(input, init);
  };
  feeOf('base', (await baseChainService.sendTransaction(null, call, anything)).hash);
  // Without an approval before it, a refusal is one at once.
  clock.skip(60_000);
  refusals = 2;
  await expect(baseChainService.sendTransaction(null, call, anything)).rejects.toThrow('allowance');
  expect(refusals).toBe(1);
});

test('a call that needs an approval waits until a block has that, however late', async () => {
  const token = tokenBySymbol('polygon', 'USDC.e').asset;
  const { asset } = tokenBySymbol('polygon', 'pUSD');
  const isWaiting = () => holdBlocks(sandbox, NETWORKS.polygon, true);
  isWaiting();
  const approve = await polygonService.getApproveData(token, 5n, asset);
  await polygonService.sendTransaction(null, approve, anything, 0);
  const send = globalThis.fetch;
  const startedAt = Date.now();
  globalThis.fetch = async (input, init) => {
    if (!String(init?.body).includes('eth_estimateGas')) return send(input, init);
    if (Date.now() - startedAt > 120_000) holdBlocks(sandbox, NETWORKS.polygon, false);
    else {
      const error = { code: 3, message: 'execution reverted: ERC20: transfer amount exceeds allowance' };
      return Response.json({ jsonrpc: '2.0', id: 1, error });
    }
    return send(input, init);
  };
  const call = { to: FRIEND, data: '0x12345678' };
  feeOf('polygon', (await polygonService.sendTransaction(null, call, anything)).hash);
});

test('a question for the fee that fails holds up no payment: nothing is signed, and the next one arrives', async () => {
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (!String(init?.body).includes('eth_gasPrice')) return send(input, init);
    globalThis.fetch = send;
    throw new TypeError('Lost');
  };
  await expect(polygonService.sendMATIC('', FRIEND, '0.001')).rejects.toThrow('Lost');
  feeOf('polygon', await polygonService.sendMATIC('', FRIEND, '0.001'));
});

test('a recipient whose address was lost on the way, and is all zeros, gets nothing', async () => {
  const nobody = `0x${'0'.repeat(40)}`;
  await expect(baseChainService.sendNative('', nobody, '0.001')).rejects.toThrow(
    'Invalid Base recipient address',
  );
  expect(balanceOf(sandbox, 'base', nobody)).toBe(0n);
});

test('whoever receives money cannot have the sender pay for more than a transfer', async () => {
  const token = tokenBySymbol('polygon', 'USDC.e').asset;
  const before = balanceOf(sandbox, 'polygon', me);
  for (const contract of [FRIEND, token]) {
    deploy(sandbox, 'polygon', contract, (frame) => {
      if (frame.data !== '0x313ce567') frame.spendGas(5_000_000n);
      return `0x${'6'.padStart(64, '0')}`;
    });
  }
  await expect(polygonService.sendMATIC('', FRIEND, '0.001')).rejects.toThrow('It was not sent');
  await expect(polygonService.sendToken('', me, '1', token)).rejects.toThrow('It was not sent');
  expect(balanceOf(sandbox, 'polygon', me)).toBe(before);
});

test('a coin reaches an account that has code of its own', async () => {
  deploy(sandbox, 'base', FRIEND, (frame) => {
    frame.spendGas(6000n);
    return '0x';
  });
  feeOf('base', await baseChainService.sendNative('', FRIEND, '0.001'));
  expect(balanceOf(sandbox, 'base', FRIEND)).toBe(10n ** 15n);
});

describe('when the answer to a broadcast is lost', () => {
  const loseBroadcast = (times = 1) => {
    const send = globalThis.fetch;
    let left = times;
    globalThis.fetch = async (input, init) => {
      const answer = await send(input, init);
      if (String(init?.body).includes('eth_sendRawTransaction') && left-- > 0) throw new TypeError('Lost');
      return answer;
    };
  };

  test('a transaction that the node has is a sent one', async () => {
    loseBroadcast();
    feeOf('base', await baseChainService.sendNative('', FRIEND, '0.001'));
    expect(balanceOf(sandbox, 'base', FRIEND)).toBe(10n ** 15n);
  });

  /** The node takes the transaction, but its answer reads like a refusal. */
  const answerBroadcast = (message: string, status = 200) => {
    const send = globalThis.fetch;
    globalThis.fetch = async (input, init) => {
      const answer = await send(input, init);
      if (!String(init?.body).includes('eth_sendRawTransaction')) return answer;
      return Response.json({ jsonrpc: '2.0', id: 1, error: { code: -32000, message } }, { status });
    };
  };

  test.each([
    ['a gateway that gave up waiting', 'upstream request timeout', 200],
    ['a node with a trouble of its own', 'Internal error', 200],
    ['a gateway that lost its node', 'no backend is healthy', 502],
    ['a node that waited in vain for the one that makes the blocks', 'context deadline exceeded', 200],
    [
      'a node that cannot reach the one that makes the blocks',
      "failed to forward tx to sequencer, please try again. Error message: '502 Bad Gateway: '",
      200,
    ],
    ['a network that has repeated the request', 'nonce too low: next nonce 1, tx nonce 0', 200],
    ['one whose first copy has spent the coins', 'insufficient funds for gas * price + value', 200],
  ])('%s does not make a sent transaction a failed one', async (_, message, status) => {
    answerBroadcast(message, status);
    feeOf('base', await baseChainService.sendNative('', FRIEND, '0.001'));
    expect(balanceOf(sandbox, 'base', FRIEND)).toBe(10n ** 15n);
  });

  test('an answer that names no transaction proves nothing', async () => {
    const send = globalThis.fetch;
    globalThis.fetch = async (input, init) =>
      String(init?.body).includes('eth_sendRawTransaction')
        ? Response.json({ jsonrpc: '2.0', id: 1, result: null })
        : send(input, init);
    await expect(baseChainService.sendNative('', FRIEND, '0.001')).rejects.toMatchObject({
      outcome: 'unknown',
    });
  });

  test('a nonce that another transaction has used is a plain refusal', async () => {
    await baseChainService.sendNative('', FRIEND, '0.001');
    const call = { to: FRIEND, data: '0x', nonce: 0 };
    await expect(baseChainService.sendTransaction(null, call, anything)).rejects.toThrow(/^nonce too low/);
  });

  test('one that nobody can find is neither failed nor sent again, and keeps its hash', async () => {
    const send = globalThis.fetch;
    const seen: string[] = [];
    globalThis.fetch = async (input, init) => {
      const { method } = JSON.parse(String(init?.body ?? '{}'));
      seen.push(method);
      if (method === 'eth_sendRawTransaction' || method === 'eth_getTransactionByHash')
        throw new TypeError('Lost');
      return send(input, init);
    };
    const error = await baseChainService.sendNative('', FRIEND, '0.001').catch((thrown) => thrown);
    expect(error).toBeInstanceOf(TransactionOutcomeError);
    expect(error).toMatchObject({ outcome: 'unknown', txHash: expect.stringMatching(/^0x[\da-f]{64}$/) });
    expect(seen.filter((method) => method === 'eth_sendRawTransaction')).toHaveLength(1);
  });
});

test('without the answer to the signature nothing is sent, and trying again sends it once', async () => {
  sandbox.faults.add({ kind: 'lose-answer', path: /\/sign$/ });
  await expect(polygonService.sendMATIC('', FRIEND, '0.001')).rejects.toThrow('Network request failed');
  expect(balanceOf(sandbox, 'polygon', FRIEND)).toBe(0n);
  await polygonService.sendMATIC('', FRIEND, '0.001');
  expect(balanceOf(sandbox, 'polygon', FRIEND)).toBe(10n ** 15n);
});

test('a phone that slept through the wait for a receipt still finds it', async () => {
  let hasSlept = false;
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (hasSlept || !String(init?.body).includes('eth_getTransactionReceipt')) return send(input, init);
    hasSlept = true;
    clock.skip(400_000);
    throw new TypeError('Lost');
  };
  const { hash } = await polygonService.sendTransaction(
    null,
    { to: FRIEND, data: '0x', value: '5' },
    anything,
  );
  feeOf('polygon', hash);
});

test('a call whose receipt never arrives is neither failed nor sent again', async () => {
  const send = globalThis.fetch;
  const seen: string[] = [];
  globalThis.fetch = async (input, init) => {
    const { method } = JSON.parse(String(init?.body ?? '{}'));
    seen.push(method);
    if (method !== 'eth_getTransactionReceipt') return send(input, init);
    clock.skip(400_000);
    throw new TypeError('Lost');
  };
  const sending = polygonService.sendTransaction(null, { to: FRIEND, data: '0x', value: '5' }, anything);
  await expect(sending).rejects.toMatchObject({ outcome: 'unknown', txHash: expect.stringMatching(/^0x/) });
  expect(seen.filter((method) => method === 'eth_sendRawTransaction')).toHaveLength(1);
  expect(balanceOf(sandbox, 'polygon', FRIEND)).toBe(5n);
});

describe('any call', () => {
  const call = { to: FRIEND, data: '0x12345678', value: '0x0' };

  test('is sent with its own fees as they are, and waits for its receipt', async () => {
    const fees = { maxFeePerGas: '3000000000', maxPriorityFeePerGas: '0x3b9aca00' };
    const { hash } = await bnbService.sendTransaction(null, { ...call, ...fees }, anything);
    expect(findTransaction(sandbox, NETWORKS.bsc, hash)).toMatchObject({
      status: 1,
      maxFee: 3000000000n,
      maxPriorityFee: 1000000000n,
      // 21000 and four bytes of data, with a fifth on top.
      gasLimit: ((21000n + 64n) * 120n) / 100n,
    });
  });

  test('whose fee the network has outgrown since it was prepared is priced anew, and holds up no other', async () => {
    const fees = { maxFeePerGas: '100000000000', maxPriorityFeePerGas: '30000000000' };
    feeOf('polygon', (await polygonService.sendTransaction(null, { ...call, ...fees }, anything, 0)).hash);
  });

  test('that names a fee to burn the sender’s coins is not sent, nor one for another chain', async () => {
    const { effectiveGasPrice } = await bnbService.buildAdaptiveGasStrategy();
    const fee = String(effectiveGasPrice * 11n);
    const fees = { maxFeePerGas: fee, maxPriorityFeePerGas: fee };
    await expect(bnbService.sendTransaction(null, { ...call, ...fees }, anything)).rejects.toThrow(
      /far more/,
    );
    await expect(bnbService.sendTransaction(null, { ...call, chainId: 1 }, anything)).rejects.toThrow(
      /another chain/,
    );
  });

  test('that the chain undoes fails with its hash', async () => {
    let isRunning = false;
    deploy(sandbox, 'polygon', FRIEND, () => {
      if (isRunning) throw new Revert('no');
      return '0x';
    });
    holdBlocks(sandbox, NETWORKS.polygon, true);
    const { hash } = await polygonService.sendTransaction(null, call, anything, 0);
    isRunning = true;
    holdBlocks(sandbox, NETWORKS.polygon, false);
    await expect(polygonService.confirmTransaction(hash)).resolves.toBe(false);

    isRunning = false;
    const send = polygonService.sendTransaction(null, { ...call, gas: 21500 }, anything);
    isRunning = true;
    const error = await send.catch((thrown) => thrown);
    expect(error).toMatchObject({ outcome: 'reverted', message: `Transaction ${error.txHash} failed` });
  });

  test('is not signed when there is too little POL for it', async () => {
    const all = balanceOf(sandbox, 'polygon', me);
    mint(sandbox, 'polygon', me, 'native', 10n ** 15n - all);
    await expect(polygonService.sendTransaction(null, call, anything)).rejects.toThrow(
      /^Insufficient MATIC balance\. Estimated gas cost: ~0\.\d{6} MATIC, Available: 0\.001000 MATIC$/,
    );
  });
});

test('what is sent to the bridge comes out on the other chain, and the portfolio says the same', async () => {
  steerHabits(sandbox, []);
  const { token } = sandbox.signIn('ada@example.com');
  const ask = async (path: string, body?: object) => {
    const headers = { authorization: `Bearer ${token}` };
    const method = body ? 'POST' : 'GET';
    const answer = await fetch(`http://localhost:8787/api${path}`, {
      method,
      headers,
      body: JSON.stringify(body),
    });
    return answer.json();
  };
  const usdc = tokenBySymbol('base', 'USDC').asset;
  const pusd = tokenBySymbol('polygon', 'pUSD').asset;
  const before = balanceOf(sandbox, 'base', me, usdc);
  const quote = await ask('/relay/quote', {
    user: me,
    recipient: FRIEND,
    originChainId: 8453,
    originCurrency: usdc,
    destinationChainId: 137,
    destinationCurrency: pusd,
    amount: '20000000',
  });
  const [{ requestId, items }] = quote.steps;
  expect(await ask(`/relay/status/${requestId}`)).toMatchObject({ status: 'waiting' });
  for (const { data } of items) await baseChainService.sendTransaction(null, data, anything);
  expect(await ask(`/relay/status/${requestId}`)).toMatchObject({ status: 'pending' });
  clock.skip(6000);
  expect(await ask(`/relay/status/${requestId}`)).toMatchObject({ status: 'success' });
  expect(String(balanceOf(sandbox, 'polygon', FRIEND, pusd))).toBe(quote.details.currencyOut.amount);

  const { snapshots, totals } = await ask('/v2/portfolio');
  const holdings = snapshots.flatMap((snapshot: { holdings: object[] }) => snapshot.holdings);
  const left = String(before - 20_000_000n);
  expect(holdings).toContainEqual(
    expect.objectContaining({
      asset: expect.objectContaining({ chain: 'base', address: usdc }),
      quantity: expect.objectContaining({ raw: left }),
    }),
  );
  // The app reads Polygon for itself: counted here, it would count twice.
  const sum = holdings.reduce(
    (total: number, { price }: { price: { valueUsd: string } }) => total + Number(price.valueUsd),
    0,
  );
  expect(Number(totals.allPricedUsd)).toBeCloseTo(sum, 1);
});

test('an account of a recovery phrase signs on the device, and tries a call out before it sends', async () => {
  const phrase = 'test test test test test test test test test test test junk';
  const wallet = await polygonService.restoreWalletFromPhrase(phrase);
  const call = { to: FRIEND, data: '0x' };
  await expect(
    polygonService.sendTransactionWithEOA(wallet, { ...call, value: 1n }, anything),
  ).rejects.toThrow(/^Insufficient MATIC for gas\. Required: ~0\.\d{6} MATIC, Available: 0 MATIC$/);
  mint(sandbox, 'polygon', wallet.address, 'native', 10n ** 18n);
  await expect(
    polygonService.sendTransactionWithEOA(wallet, { ...call, value: 10n ** 19n }, anything),
  ).rejects.toThrow(
    /^Transaction simulation failed: execution reverted: .+ required permissions\/balance\.$/,
  );
  feeOf(
    'polygon',
    (await polygonService.sendTransactionWithEOA(wallet, { ...call, value: 1n }, anything)).hash,
  );
  feeOf('polygon', await polygonService.sendMATICWithEOA(phrase, FRIEND, '0.1'));
  expect(balanceOf(sandbox, 'polygon', FRIEND)).toBe(10n ** 17n + 1n);
});
