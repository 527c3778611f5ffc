import type { ExchangeClient } from '@nktkas/hyperliquid';
import { startTestApp } from '@test/testApp';
import { createHyperliquidAssetRouter } from './assetRouter';
import type { RelayQuoteRequest } from './bridge';
import { deriveHyperliquidCashState } from './cashState';
import { requireHyperliquidEconomicOwner } from './classTransfer';
import { formatHyperliquidUsdAmount } from './usdc';

interface Account {
  spot?: string;
  hold?: string;
  perps?: string;
  position?: string;
  abstraction?: string;
  hasAgent?: boolean;
}

const user = `0x${'a'.repeat(40)}`;
const destination = { destinationChainId: 8453, destinationCurrency: '0xusdc', recipient: '0xfriend' };

const cashOf = ({ spot = '0', hold = '0', perps = '0', position = '0', abstraction = 'default' }: Account) =>
  deriveHyperliquidCashState({
    abstraction,
    spotState: { balances: [{ coin: 'usdc', total: spot, hold }] },
    perpsState: {
      withdrawable: perps,
      crossMarginSummary: { accountValue: '30.3', totalMarginUsed: '0.1' },
      assetPositions: [{ position: { szi: position } }],
    },
  });

/** A router that only writes down what it does. */
function routerFor(account: Account) {
  const steps: string[] = [];
  const agent = { agentSetAbstraction: async () => steps.push('unify') && { status: 'ok' } };
  const router = createHyperliquidAssetRouter({
    getCashState: async () => cashOf(account),
    getAgentExchangeClient: () => (account.hasAgent ? (agent as unknown as ExchangeClient) : null),
    executeUsdClassTransfer: async ({ amount, toPerp }) =>
      steps.push(`${amount} to ${toPerp ? 'perps' : 'spot'}`),
    fetchRelayQuote: async (request: RelayQuoteRequest) => request,
    executeRelayQuote: async ({ amount }) => steps.push(`bridge ${amount}`),
    refresh: async () => steps.push('refresh'),
  });
  const told = async (route: Promise<{ actions: string[] }>) => {
    const ending = await route.then(
      ({ actions }) => actions.join(),
      (error: Error) => error.message,
    );
    return [...steps, ending];
  };
  return { router, told };
}

test.each<[Account, object]>([
  [
    { spot: '4.13', hold: '0.1', perps: '0.2', position: '-0.000000001' },
    { spotUsdc: 4.03, predictionCash: 4.23, perpsCash: 34.23, canAttemptUnifiedMigration: true },
  ],
  [
    { spot: '5', perps: '7', position: '-0.5' },
    { hasOpenPerpsPositions: true, predictionCash: 5, canAttemptUnifiedMigration: false },
  ],
  [
    { spot: '5', hold: '6', perps: 'garbled', abstraction: 'portfolioMargin' },
    { predictionCash: 0, isUnified: true },
  ],
  [{ abstraction: 'dexAbstraction' }, { abstractionMode: 'custom', canAttemptUnifiedMigration: false }],
])('the cash of %j', (account, expected) => expect(cashOf(account)).toMatchObject(expected));

test('amounts and owners as the exchange takes them', () => {
  const amounts = [4.03, 0.1 + 0.2, 1.2345671, '2.50', 10, -1];
  expect(amounts.map(formatHyperliquidUsdAmount)).toEqual(['4.03', '0.3', '1.234568', '2.5', '10', '0']);
  expect(requireHyperliquidEconomicOwner(` ${user.toUpperCase()} `)).toBe(user);
  expect(() => requireHyperliquidEconomicOwner(' ')).toThrow('No Hyperliquid account selected.');
  expect(() => requireHyperliquidEconomicOwner('0xabc')).toThrow('Invalid Hyperliquid account.');
});

const TOO_LITTLE = 'Insufficient Hyperliquid balance';

test.each<[Account, number, unknown[]]>([
  [{ spot: '9.999999995' }, 10, ['none']],
  [{}, Number.NaN, ['none']],
  [{ spot: '5', perps: '5', abstraction: 'unifiedAccount' }, 10, ['none']],
  [{ spot: '5', perps: '4', abstraction: 'unifiedAccount' }, 10, [TOO_LITTLE]],
  [{ spot: '5', perps: '5', hasAgent: true }, 10, ['unify', 'refresh', 'enable_unified']],
  [{ spot: '5', hasAgent: true }, 1000, [TOO_LITTLE]],
  [{ spot: '5.97', perps: '4.03' }, 10, ['4.03 to spot', 'refresh', 'transfer_to_spot']],
  [{ spot: '5.9699999', perps: '5' }, 10, ['4.030001 to spot', 'refresh', 'transfer_to_spot']],
  [{ spot: '5.96999999', perps: '4.03' }, 10, ['4.03 to spot', 'refresh', 'transfer_to_spot']],
  [{ perps: '50', position: '1' }, 10, [expect.stringContaining('not moved while positions are open')]],
])('%j pays for a buy of %d', async (account, amount, expected) => {
  const { router, told } = routerFor(account);
  expect(await told(router.ensureSpotQuoteBalance({ user, amount }))).toEqual(expected);
});

test.each<[Account, number, string[]]>([
  [{ spot: '4.03' }, 4.03, ['4.03 to perps', 'refresh', 'transfer_to_perps']],
  [{ spot: '4.0300005' }, 4.0300005, ['4.03 to perps', 'refresh', 'transfer_to_perps']],
  [{ spot: '5', abstraction: 'unifiedAccount' }, 5, ['none']],
  [{ spot: '5', hasAgent: true }, 5, ['unify', 'refresh', 'enable_unified']],
  [{ spot: '5', hasAgent: true }, 6, ['unify', 'refresh', 'Insufficient Funding balance']],
])('%j puts %d into perps', async (account, amount, expected) => {
  const { router, told } = routerFor(account);
  expect(await told(router.depositHyperliquidPerpsCashFromSpot({ user, amount }))).toEqual(expected);
});

test.each<[Account, string[]]>([
  [{ perps: '10' }, ['none']],
  [{ spot: '6', perps: '5' }, ['5 to perps', 'refresh', 'transfer_to_perps']],
  [{ spot: '5', perps: '5', abstraction: 'unifiedAccount' }, ['none']],
  // With a position, spot pays in its place.
  [{ spot: '12', perps: '5', position: '1' }, ['none']],
  [{ perps: '50', position: '1' }, [TOO_LITTLE]],
])('%j has 10 ready for a bridge that takes them from perps', async (account, expected) => {
  const { router, told } = routerFor(account);
  expect(await told(router.prepareForBridge({ user, amount: 10, place: 'perps' }))).toEqual(expected);
});

test.each<[Account, number | string, string[]]>([
  [{ spot: '20' }, 12.5, ['bridge 1250000000', 'refresh', 'none,bridge']],
  [{ spot: '12.49999999' }, '12.5', ['bridge 1249999999', 'refresh', 'none,bridge']],
  [{ spot: '2', perps: '2' }, 3, ['1 to spot', 'bridge 300000000', 'refresh', 'transfer_to_spot,bridge']],
  [{ spot: '2', perps: '2', position: '1' }, 3, [TOO_LITTLE]],
])('%j withdraws %s', async (account, amount, expected) => {
  const { person } = await startTestApp();
  const { router, told } = routerFor(account);
  const request = { user: person.evm, amount, destination };
  expect(await told(router.withdrawHyperliquidPredictionCash(request))).toEqual(expected);
});

test("other assets, no user and somebody else's withdrawal are refused", async () => {
  await startTestApp();
  const { router } = routerFor({ spot: '5' });
  await expect(router.ensureSpotQuoteBalance({ user, quoteAsset: ' usdh', amount: 1 })).rejects.toThrow(
    'Unsupported quote asset: USDH',
  );
  await expect(
    router.depositHyperliquidPerpsCashFromSpot({ user, sourceAsset: 'hype', amount: 1 }),
  ).rejects.toThrow('Unsupported Hyperliquid balance source: HYPE');
  await expect(router.ensureUnifiedIfSafe(null)).rejects.toThrow('Missing Hyperliquid wallet address');
  await expect(router.withdrawHyperliquidPredictionCash({ user, amount: 1, destination })).rejects.toThrow(
    'Hyperliquid signer does not match the selected account.',
  );
});
