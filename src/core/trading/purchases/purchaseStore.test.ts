import { track } from '@/core/analytics/track';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { fastStore } from '@/platform/storage';
import { isPurchaseOrder, type OrderOwners, rememberPurchaseOrder } from './orderOwners';
import { attemptWith, ORDER_HASH, resultWith, statusWith, termsWith } from './purchase.fixture';
import { purchaseAccount } from './purchaseAttempt';
import { isAccountBlocked, readSavedPurchases, usePurchaseStore } from './purchaseStore';

jest.mock('@/core/analytics/track');
jest.mock('@/core/analytics/errors/handledErrors');

const KEY = 'prediction-purchases-v1';
const ADA = purchaseAccount('u1', '0xAbC');
const store = usePurchaseStore.getState();
const attempt = () => usePurchaseStore.getState().attempts[ADA];
const restart = () => usePurchaseStore.setState({ ...readSavedPurchases(), phases: {} });
const reported = () => jest.mocked(track).mock.calls.map(([event, facts]) => `${event} ${facts?.step}`);
const running = { state: 'accepted', active: true, revision: 1, result: undefined } as const;
const display = { marketTitle: 'Rain?', outcomeLabel: 'A shower', enabled: true, shareAfterFill: true };

beforeEach(() => {
  jest.restoreAllMocks();
  jest.clearAllMocks();
  fastStore.remove(KEY);
  restart();
});

test('a status moves the attempt only forward, and another purchase never displaces one that blocks', () => {
  store.start(ADA, attemptWith({ display }));
  store.observe(ADA, statusWith({ purchaseId: 'purchase-b' }));
  store.clear(ADA, 'purchase-b');
  store.markNotified(ADA, 'purchase-b');
  expect(attempt()).toEqual(attemptWith({ display }));

  store.observe(ADA, statusWith(running));
  store.observe(ADA, statusWith({ ...running, revision: 2 }));
  store.observe(ADA, statusWith());
  store.observe(ADA, statusWith({ ...running, revision: 4 }));
  expect(attempt()).toMatchObject({ display, status: { state: 'filled' } });

  store.markNotified(ADA, 'purchase-a');
  store.observe(
    ADA,
    statusWith({ purchaseId: 'purchase-b', state: 'failed', revision: 1, result: undefined }),
  );
  expect(attempt()).toMatchObject({ purchaseId: 'purchase-b', notified: false });
  expect(attempt()?.display).toBeUndefined();
  expect(reported()).toEqual(['flow_pending accepted', 'flow_completed filled', 'flow_failed failed']);
});

test('after a restart an attempt blocks until it is read, and one that was told is not reported again', () => {
  store.start(ADA, attemptWith({ display, shareAfterFill: true }));
  store.observe(ADA, statusWith());
  store.markNotified(ADA, 'purchase-a');
  expect(JSON.parse(fastStore.getString(KEY) ?? '')).toEqual({
    version: 1,
    state: {
      attempts: {
        '["u1","0xabc"]': attemptWith({
          shareAfterFill: true,
          notified: true,
          marketTitle: 'Rain?',
          outcomeLabel: 'A shower',
        }),
      },
      orderOwners: { [`${ADA}\u0000${ORDER_HASH.toLowerCase()}`]: expect.any(Number) },
      freePredictions: {},
    },
  });
  restart();
  expect(isAccountBlocked(ADA)).toBe(true);
  store.observe(ADA, statusWith());
  expect(isAccountBlocked(ADA)).toBe(false);
  expect(attempt()).toMatchObject({ marketTitle: 'Rain?', outcomeLabel: 'A shower' });
  expect(reported()).toEqual(['flow_completed filled']);
});

test('a first prediction that was paid for is remembered beyond the next purchase and a restart', () => {
  const sponsorship = {} as PredictionPurchaseTerms['sponsorship'];
  const result = resultWith({ filledNotionalUsd: '1.05' });
  store.observe(ADA, statusWith({ terms: termsWith({ sponsorship }), result }));
  store.observe(ADA, statusWith({ purchaseId: 'purchase-b' }));
  restart();
  expect(usePurchaseStore.getState().freePredictions[ADA]).toEqual({
    marketId: '0xmarket',
    boughtAt: Date.parse('2026-03-02T12:00:00.000Z'),
  });
});

test('a device that cannot save starts no purchase, but still learns how one ended', () => {
  store.start(ADA, attemptWith());
  jest.spyOn(fastStore, 'set').mockImplementation(() => {
    throw new Error('Full');
  });
  store.observe(ADA, statusWith());
  expect(() => store.start(ADA, attemptWith({ purchaseId: 'purchase-b' }))).toThrow('Full');
  expect(attempt()).toMatchObject({ purchaseId: 'purchase-a', status: { state: 'filled' } });
});

test('the newest 256 orders are known as purchases for a day, to their own account', () => {
  const day = 86_400_000;
  let owners: OrderOwners = {};
  for (let index = 0; index < 300; index += 1) {
    const target = { kind: 'polymarket_fok', collateralUsd: '1', sharesAtLimit: '2' } as const;
    const terms = termsWith({ target: { ...target, orderHash: `0xAB${index}` } });
    owners = rememberPurchaseOrder(owners, ADA, { terms }, 0);
  }
  expect(['0xab43', '0xab44', '0xAB299'].map((id) => isPurchaseOrder(owners, ADA, id, day - 1))).toEqual([
    false,
    true,
    true,
  ]);
  expect(isPurchaseOrder(owners, ADA, '0xab299', day)).toBe(false);
  expect(isPurchaseOrder(owners, purchaseAccount('u2', '0xabc'), '0xab299', 0)).toBe(false);
});
