import { viewAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { allEvents, isTrading } from '@sandbox/world/markets/world.ts';
import { cashOf } from '@sandbox/world/money/pockets.ts';
import { type Steering, steerMoney } from '@sandbox/world/money/steering.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { positionsOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderApp } from '@test/renderApp';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { securePolymarketService } from '@/core/chains/venue/securePolymarketService';
import { useHyperliquidAgentStore } from '@/core/hyperliquid/agent/agentStore';
import { useMPCHyperliquidAgent } from '@/core/hyperliquid/agent/useMPCHyperliquidAgent';
import { formatTradeMoney, getBuyCostSummary, reviewUnits } from '@/core/trading/cash/reviewMoney';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { getPredictionExecutionRecovery } from '@/core/trading/notices/executionErrors';
import { attemptWith, statusWith } from '@/core/trading/purchases/purchase.fixture';
import { purchaseAccount } from '@/core/trading/purchases/purchaseAttempt';
import {
  isOwnPurchaseOrder,
  readSavedPurchases,
  usePurchaseStore,
} from '@/core/trading/purchases/purchaseStore';
import { readAccountPurchase } from '@/core/trading/purchases/recovery/followPurchases';
import {
  type PredictionPurchaseInputs,
  usePredictionPurchase,
} from '@/core/trading/purchases/usePredictionPurchase';
import * as thesis from '@/features/social/thesis/thesisSessions';
import { fastStore } from '@/platform/storage';
import { PredictionPurchaseRecoveryHost } from './PredictionPurchaseRecoveryHost';

afterEach(() => jest.restoreAllMocks());

const EXCLUDED = { scope: 'polymarket', reason: 'self_exclusion' } as const;

function signedInAccount() {
  const { user } = useAuthStore.getState();
  return purchaseAccount(user?.id ?? '', user?.bnbWallet ?? '');
}

/** A buy screen without its view. Ada has $75 on Polymarket and $40 on Hyperliquid. */
async function openBuy(changes: Partial<PredictionPurchaseInputs> = {}, steering: Partial<Steering> = {}) {
  // Always the same books, standing still, so that a quote's figures can be compared with the ledger's.
  const openedAt = Date.parse('2026-03-02T12:00:00Z');
  const began = performance.now();
  jest.spyOn(Date, 'now').mockImplementation(() => openedAt + Math.round(performance.now() - began));
  const { sandbox, person } = await startTestApp({ now: () => openedAt });
  steerMoney(sandbox, { stageMs: 0, preparationMs: 600_000, ...steering });
  useHyperliquidAgentStore.getState().reset();
  const platform = changes.platform ?? 'polymarket';
  const market = allEvents(sandbox)
    .filter((event) => event.platform === platform && event.odds.kind !== 'game')
    .flatMap(({ markets }) => markets)
    .find((one) => isTrading(sandbox, one) && one.event.endsAt > openedAt + 86_400_000);
  if (!market) throw new Error('No market is open');
  const outcome =
    platform === 'polymarket' ? { outcomeTokenId: market.tokenIds[1] } : { outcome: 'NO' as const };
  const inputs = { platform, marketId: market.conditionId, ...outcome, amountUsd: '10', ...changes };
  const requests = jest.spyOn(sandbox, 'fetch');
  const view = await renderAppHook(
    (given: PredictionPurchaseInputs) => {
      PredictionPurchaseRecoveryHost();
      const { hasAgent, isAgentReady } = useMPCHyperliquidAgent();
      const cash = usePredictionCashBalance(true).data?.availableTotalUsd;
      return { cash, isAgentReady, ...usePredictionPurchase({ ...given, bootstrapHip4Agent: !hasAgent }) };
    },
    { initialProps: inputs },
  );
  const { result } = view;
  return Object.assign(view, {
    market,
    change: (next: Partial<PredictionPurchaseInputs>) => view.rerender({ ...inputs, ...next }),
    sent: () =>
      requests.mock.calls.filter(([request]) => (request as Request).url.endsWith('/purchases/execute'))
        .length,
    ledgerCash() {
      const { polymarket, hyperliquid } = cashOf(sandbox, person.id);
      return Number(polymarket.total + hyperliquid.total) / 1e6;
    },
    quoted: () =>
      waitFor(() => {
        if (!result.current.quote) throw result.current.error ?? new Error('No quote yet');
        return result.current.quote;
      }),
    /** Gives the status, or what was thrown. */
    slide: () => result.current.execute().catch((error: unknown) => error),
    filled: () =>
      waitFor(() => {
        const { intent } = result.current;
        if (intent?.state !== 'filled' || !intent.result) throw new Error(`Still ${intent?.state}`);
        return intent.result;
      }),
  });
}

test.each([
  ['10', 1, '$10.08', '$0.08'],
  ['90', 2, '$90.75', '$0.75'],
])('$%s on Polymarket fills for what the review said', async (amountUsd, signatures, spend, costs) => {
  const buy = await openBuy({ amountUsd });
  const quote = await buy.quoted();
  expect(quote.authorizations).toHaveLength(signatures);
  const [total, fee] = getBuyCostSummary(quote, reviewUnits(amountUsd)).rows;
  expect([total.value, fee.value]).toEqual([spend, costs]);

  await Promise.all([buy.slide(), buy.slide()]);
  const { filledShares, filledNotionalUsd, orderId } = await buy.filled();
  expect(buy.sent()).toBe(1);
  expect(positionsOf(buy.sandbox, buy.person.id)).toMatchObject([
    { tokenId: buy.market.tokenIds[1], shares: Number(filledShares) },
  ]);
  expect(formatTradeMoney(115 - buy.ledgerCash() - Number(filledNotionalUsd))).toBe(costs);
  expect(Number(amountUsd) - Number(filledNotionalUsd)).toBeCloseTo(0.005, 1);
  await waitFor(() => expect(Number(buy.result.current.cash)).toBe(buy.ledgerCash()));
  const { user } = useAuthStore.getState();
  expect(isOwnPurchaseOrder(orderId, { id: String(user?.id), wallet: buy.person.evm })).toBe(true);

  await buy.signOut();
  expect(fastStore.getString('prediction.cash.v1')).toBeUndefined();
  expect(Object.values(readSavedPurchases().attempts)).toMatchObject([{ purchaseId: quote.purchaseId }]);
});

test('a first HIP-4 purchase is funded from Polymarket and leaves an agent, which signs the next', async () => {
  const buy = await openBuy({ platform: 'hyperliquid', amountUsd: 50 });
  const first = await buy.quoted();
  expect(first.authorizations.map(({ kind }) => kind).slice(2)).toEqual([
    'hip4_account_setup',
    'polymarket_source_transfer',
    'hip4_target_order',
  ]);
  await buy.slide();
  const { filledShares, filledNotionalUsd } = await buy.filled();
  const exchange = viewAccount(buy.sandbox, buy.person.evm);
  expect(Object.values(exchange.tokens)).toEqual([filledShares]);
  expect(formatTradeMoney(115 - buy.ledgerCash() - Number(filledNotionalUsd))).toBe(
    getBuyCostSummary(first, reviewUnits(50)).rows[1].value,
  );

  await waitFor(() => expect(buy.result.current.isAgentReady).toBe(true));
  const agent = useHyperliquidAgentStore.getState().getAgent(buy.person.evm);
  expect(exchange.agents).toMatchObject([{ address: agent?.agentAddress.toLowerCase() }]);
  expect(agent?.capabilities.unifiedAccountEnabled).toBe(true);

  buy.change({ amountUsd: 12 });
  const second = await buy.quoted();
  expect(second.authorizations.map(({ kind }) => kind)).not.toContain('hip4_account_setup');
  expect(await buy.slide()).toMatchObject({ purchaseId: second.purchaseId, state: 'accepted' });
});

test('a lost answer is read back; with that lost too, the account waits for recovery', async () => {
  const buy = await openBuy();
  await buy.quoted();
  buy.sandbox.faults.add({ kind: 'lose-answer', path: /purchases\/execute$/ });
  expect(await buy.slide()).toMatchObject({ state: 'filled' });

  const { purchaseId } = await waitFor(async () => {
    expect(buy.result.current.isExecuting).toBe(false);
    expect(buy.result.current.intent?.purchaseId).not.toBe((await buy.quoted()).purchaseId);
    return buy.quoted();
  });
  buy.sandbox.faults.add({ kind: 'lose-answer', path: /purchases\/execute$/ });
  const reconnect = buy.sandbox.faults.add({
    kind: 'unreachable',
    path: RegExp(purchaseId),
    times: Infinity,
  });
  expect(await buy.slide()).toBeInstanceOf(Error);
  expect(buy.result.current.isOutcomeOpen()).toBe(true);
  await waitFor(() => expect(buy.result.current).toMatchObject({ isExecuting: false, isProcessing: true }));
  expect(await buy.slide()).toEqual(new Error('A purchase is processing or needs a fresh review.'));

  reconnect();
  await buy.filled();
  expect(buy.sent()).toBe(2);
  expect(115 - buy.ledgerCash()).toBeCloseTo(2 * 10.08, 1);
});

type Buy = Awaited<ReturnType<typeof openBuy>>;

test.each<[string, (buy: Buy) => unknown, string]>([
  [
    'self-exclusion',
    () => useAuthStore.setState(({ user }) => ({ user: user && { ...user, tradingRestriction: EXCLUDED } })),
    'account changed',
  ],
  ['another amount on screen', (buy) => buy.change({ amountUsd: '11' }), 'account changed'],
  [
    'signing out and in again',
    async (buy) => {
      await buy.signOut();
      await buy.signIn();
    },
    'account changed',
  ],
  ['the end of the quote', () => jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000), 'expired'],
])('%s during signing sends nothing', async (_name, happen, complaint) => {
  const buy = await openBuy();
  await buy.quoted();
  const sign = securePolymarketService.signPolymarketOrder;
  jest.spyOn(securePolymarketService, 'signPolymarketOrder').mockImplementation(async (order) => {
    const signature = await sign(order);
    await happen(buy);
    return signature;
  });
  expect(String(await buy.slide())).toContain(complaint);
  expect(buy.sent()).toBe(0);
  const { attempts, phases } = usePurchaseStore.getState();
  expect({ attempts, phases }).toEqual({ attempts: {}, phases: {} });
  expect(readSavedPurchases().attempts).toEqual({});
});

test('a quote serves only the inputs that it was made for, and not in its last second', async () => {
  const buy = await openBuy();
  await buy.quoted();
  const { execute: executeEarlier } = buy.result.current;
  buy.change({ amountUsd: '12.', maxOrderPrice: 0.99 });
  expect(buy.result.current).toMatchObject({ quote: undefined, isQuoting: true });
  await expect(executeEarlier()).rejects.toThrow('needs a fresh review');

  const { terms, expiresAt } = await buy.quoted();
  expect(terms).toMatchObject({ requestedNotionalUsd: '12', maximumPrice: '0.99' });
  jest.spyOn(Date, 'now').mockReturnValue(Date.parse(expiresAt) - 900);
  expect(String(await buy.slide())).toContain('needs a fresh review');
  expect(buy.sent()).toBe(0);
});

test.each<[Partial<PredictionPurchaseInputs>, Partial<Steering>, string]>([
  [{}, { misprepares: 'outcome' }, 'Current terms unavailable'],
  [{}, { misprepares: 'amount' }, 'does not match your selection'],
  [{}, { misprepares: 'wallet' }, 'Account or cash information changed'],
  [{ platform: 'hyperliquid' }, { misprepares: 'wallet' }, 'Account or cash information changed'],
  [{}, { preparationMs: 0 }, 'Terms expired'],
  [{ amountUsd: '115' }, {}, 'Not enough available cash'],
  [{ amountUsd: '0.5' }, {}, 'Below the market’s minimum'],
  [{ maxOrderPrice: '0.0001' }, {}, 'Not enough liquidity'],
])('%j with %j gives no quote to buy', async (inputs, steering, advice) => {
  const buy = await openBuy(inputs, steering);
  await waitFor(() => expect(buy.result.current.error).toBeDefined());
  expect(getPredictionExecutionRecovery(buy.result.current.error, 'Polymarket').message).toContain(advice);
  expect(await buy.slide()).toBeInstanceOf(Error);
  expect(buy.sent()).toBe(0);
});

test('the backend refuses somebody who has excluded themselves on another device', async () => {
  const buy = await openBuy();
  await buy.quoted();
  profileOf(buy.sandbox, buy.person).tradingRestriction = EXCLUDED;
  expect(await buy.slide()).toMatchObject({ code: 'PURCHASE_ACCOUNT_CHANGED' });
  expect(buy.result.current.isOutcomeOpen()).toBe(false);
  await waitFor(() => expect(buy.result.current.error).toMatchObject({ code: 'SELF_EXCLUDED' }));
  expect(buy.ledgerCash()).toBe(115);
});

test('an attempt that the backend does not know blocks until it can no longer be executed', async () => {
  const { sandbox } = await startTestApp();
  const account = signedInAccount();
  async function isKeptWith(msLeft: number) {
    const executionExpiresAt = new Date(Date.now() + msLeft).toISOString();
    usePurchaseStore.getState().start(account, attemptWith({ executionExpiresAt }));
    await readAccountPurchase(account).catch(() => undefined);
    return account in usePurchaseStore.getState().attempts;
  }
  expect(await isKeptWith(60_000)).toBe(true);
  expect(await isKeptWith(-1)).toBe(false);
  sandbox.faults.add({ kind: 'error', status: 500, path: /purchase-a$/ });
  expect(await isKeptWith(-1)).toBe(true);
});

test('the notice follows a purchase, tells its end once and offers to share it', async () => {
  const openComposer = jest.spyOn(thesis, 'openExecutionThesisComposer').mockReturnValue('session');
  const { sandbox } = await startTestApp();
  sandbox.faults.add({ kind: 'unreachable', path: '/api/v1/predictions/purchases', times: Infinity });
  await renderApp(null);
  const account = signedInAccount();
  const { start, observe } = usePurchaseStore.getState();
  const display = { marketTitle: 'Rain?', outcomeLabel: 'Yes', enabled: true, shareAfterFill: true };

  act(() => start(account, attemptWith({ display, shareAfterFill: true })));
  fireEvent.click(await screen.findByTestId('purchase.notice.dismiss'));
  expect(screen.queryByTestId('purchase.notice')).toBeNull();
  act(() => observe(account, statusWith({ state: 'manual_review', active: true, revision: 2 })));
  expect(screen.getByTestId('purchase.notice').textContent).toContain('Purchase needs support');

  act(() => observe(account, statusWith()));
  await screen.findByText('Bought 20 Yes shares');
  expect(screen.queryByTestId('purchase.notice')).toBeNull();
  fireEvent.click(screen.getByText('Share thesis'));
  expect(openComposer.mock.calls).toMatchObject([
    [{ orderId: 'order-1', optimistic: { thesis: { type: 'leaning_yes', entryPrice: 0.5 } } }],
  ]);

  act(() => usePurchaseStore.setState(readSavedPurchases()));
  expect(usePurchaseStore.getState().attempts[account]).toMatchObject({ notified: true, shareHandled: true });
  expect(screen.queryByTestId('purchase.notice')).toBeNull();
});
