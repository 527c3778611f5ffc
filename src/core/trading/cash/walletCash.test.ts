import { allowanceFor, approveUnlimited } from '@sandbox/world/chains/evm/erc20.ts';
import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { renderAppHook } from '@test/renderAppHook';
import { captureHandledError } from '@/core/analytics';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { queryClient } from '@/core/query';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { watchRequests } from '../setup/requests.fixture';
import { unifiedSetupQueryKeys } from '../setup/setupQueryKeys';
import { parseRawBalance, parseSdkProxyPusdRaw } from './balanceAmounts';
import { ensurePolymarketBuyBalance } from './buyBalance';
import { POLYMARKET_WRAP_TARGETS, unwrapPusdToUsdce, wrapUsdceToPusd } from './pusdWrap';
import { fetchUnifiedTradingBalance } from './tradingBalance';

jest.mock('@/core/analytics/errors/handledErrors');
afterEach(() => jest.restoreAllMocks());

/** Somebody with this much in their wallet on the venue, in base units. */
async function start(pusd: bigint, usdce = 0n) {
  const { sandbox, person, result } = await renderAppHook(() => useNuvraSDK().sdk);
  const sdk = result.current;
  const wallet = person.venue;
  const [cash, dollar] = [tokenBySymbol('polygon', 'pUSD').asset, tokenBySymbol('polygon', 'USDC.e').asset];
  mint(sandbox, 'polygon', wallet, cash, pusd - balanceOf(sandbox, 'polygon', wallet, cash));
  mint(sandbox, 'polygon', wallet, dollar, usdce);
  return {
    sandbox,
    person,
    held: () => [cash, dollar].map((asset) => balanceOf(sandbox, 'polygon', wallet, asset)),
    request: (amountRaw: bigint) => ({ sdk, proxyAddress: wallet, amountRaw }),
    buy: (usdcAmount: number) => ensurePolymarketBuyBalance(wallet, { usdcAmount, size: 0, price: 0 }),
    read: () =>
      fetchUnifiedTradingBalance({ platform: 'polymarket', balanceKey: wallet, evmAddress: null, sdk }),
    exchangeSays: (balance: unknown) =>
      sandbox.faults.add({
        kind: 'error',
        path: '/api/v1/predictions/balance',
        status: 200,
        body: { balance },
      }),
    cache: (polymarket: object) =>
      queryClient.setQueryData(unifiedSetupQueryKeys.balance('polymarket', wallet), { polymarket }),
  };
}

describe('before a buy', () => {
  test('every cent can be spent, and not one unit more', async () => {
    const { person, buy } = await start(8_300_000n);
    await buy(8.3);
    await ensurePolymarketBuyBalance(person.venue, { size: 10, price: 0.83 });
    await expect(buy(8.3000001)).rejects.toThrow(
      'Insufficient balance. You need $8.31 but only have $8.30 available pUSD. Check open orders that may reserve cash, or add pUSD to continue.',
    );
    await expect(buy(Number.NaN)).rejects.toThrow('Amount must be a positive number.');
  });

  test.each([
    ['4000000', '4.00'],
    ['12000000', '6.00'],
  ])('the least of chain, cache and an exchange reading of %s counts', async (available, spendable) => {
    const { buy, exchangeSays, cache } = await start(10_000_000n, 10_000n);
    cache({ pusd: '10', tradeableRaw: '6000000' });
    exchangeSays(available);
    await expect(buy(12.5)).rejects.toThrow(
      `You need $12.50 but only have $${spendable} available pUSD. Convert your legacy USDC.e to pUSD to trade.`,
    );
  });

  test('without the chain the backend is asked, then the cache; without any, the balance is unknown', async () => {
    const { sandbox, buy, cache, read } = await start(3_000_000n, 10_000n);
    jest.spyOn(polygonService, 'getCashBalances').mockRejectedValue(new Error('No node'));
    await expect(buy(4)).rejects.toThrow(/only have \$3\.00 .* Check open orders/);
    // The backend can't tell whether there are older dollars. That is not the same as none.
    const { polymarket } = await read();
    expect([polymarket?.pusd, polymarket?.usdceRaw]).toEqual(['3', undefined]);
    cache({ pusdRaw: '3000000', usdceRaw: '10000' });
    await expect(buy(4)).rejects.toThrow(/only have \$3\.00 .* Convert your legacy USDC\.e/);
    expect((await read()).polymarket).toMatchObject({ usdce: '0.01', usdceRaw: '10000' });
    cache({});

    jest.mocked(captureHandledError).mockClear();
    sandbox.faults.add({ kind: 'error', path: /proxy.*balance/, status: 400, times: Infinity });
    await expect(buy(1)).rejects.toThrow('Unable to verify your pUSD balance. Please try again.');
    const places = jest
      .mocked(captureHandledError)
      .mock.calls.map(([, { location }]) => location.split('.').at(-1));
    expect(places).toEqual(['sdkFallback', 'polygonRead']);
    await expect(read()).rejects.toThrow('No node');
    cache({ pusdRaw: '2000000' });
    await buy(2);
  });
});

test.each([
  ['900000', '0.9', '900000'],
  ['12.5', '1.5', '1500000'],
])(
  'with an exchange reading of %s, %s of the wallet is tradeable',
  async (available, tradeable, tradeableRaw) => {
    const { read, exchangeSays } = await start(1_500_000n, 5n);
    exchangeSays(available);
    expect(await read()).toMatchObject({
      cash: tradeable,
      polymarket: { pusd: '1.5', pusdRaw: '1500000', usdce: '0.000005', tradeable, tradeableRaw },
    });
  },
);

test.each([
  [{ balance: '1234567891', decimals: 9 }, 1_234_567n],
  [{ balance: 12.9, decimals: 2 }, 120_000n],
  [{ balance: ' 7 ', decimals: 2.5 }, 7n],
  [{ balance: 'x', balanceFormatted: '1.23456789' }, 1_234_567n],
  [{ balanceFormatted: '1e3' }, undefined],
  [null, undefined],
])('the balance answer %j reads as %s', (answer, units) => {
  expect(parseSdkProxyPusdRaw(answer)).toBe(units);
});

test('a raw balance falls back on its decimal text, and on 0', () => {
  expect([
    parseRawBalance('5', '9', 6),
    parseRawBalance(null, '1.5', 2),
    parseRawBalance(null, 'x', 6),
  ]).toEqual([5n, 150n, 0n]);
});

describe('wrapping', () => {
  test('USDC.e wraps and unwraps again with approvals that no setup gives, and none is left over', async () => {
    const { sandbox, person, held, request } = await start(0n, 2_000_000n);
    await expect(wrapUsdceToPusd(request(0n))).rejects.toThrow('wrapUsdceToPusd: amount must be > 0');
    expect(await wrapUsdceToPusd(request(1_500_000n))).toMatch(/^0x[\da-f]{64}$/);
    expect(held()).toEqual([1_500_000n, 500_000n]);
    await unwrapPusdToUsdce(request(1n));
    expect(held()).toEqual([1_499_999n, 500_001n]);
    const dollar = tokenBySymbol('polygon', 'USDC.e');
    const { onramp } = POLYMARKET_WRAP_TARGETS;
    expect(allowanceFor(sandbox, dollar, person.venue, onramp)).toBe(0n);
    // What is approved already is left as it is.
    approveUnlimited(sandbox, dollar, person.venue, onramp);
    const unlimited = allowanceFor(sandbox, dollar, person.venue, onramp);
    await wrapUsdceToPusd(request(500_000n));
    expect(allowanceFor(sandbox, dollar, person.venue, onramp)).toBe(unlimited);
  });

  test('a wrap whose answer is lost has happened once, and is not called failed', async () => {
    const { sandbox, held, request } = await start(0n, 2_000_000n);
    const requests = watchRequests();
    sandbox.faults.add({ kind: 'lose-answer', path: '/api/polymarket/wallet-tx/execute' });
    await expect(wrapUsdceToPusd(request(500_000n))).rejects.toMatchObject({
      outcome: 'unknown',
      message: 'Submitted and still processing—do not resend',
    });
    expect(requests.count('/wallet-tx/execute')).toBe(1);
    expect(held()).toEqual([500_000n, 1_500_000n]);
  });
});
