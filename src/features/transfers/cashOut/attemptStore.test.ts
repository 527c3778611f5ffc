import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { deviceHome } from '@/core/stores/homes';
import { cashOutIsOpen, useCashOutAttemptStore } from './attemptStore';

const store = () => useCashOutAttemptStore.getState();
const mine = () => store().attempts.ada;
const record = (revision: number, more: object = {}): CashOutStatus =>
  ({
    cashOutId: 'one',
    revision,
    active: true,
    clientDismissed: false,
    createdAt: '2026-03-02T12:00:00Z',
    ...more,
  }) as CashOutStatus;
const started = { cashOutId: 'one', ownerAccount: 'ada', createdAt: 7 };

beforeEach(() => useCashOutAttemptStore.setState({ attempts: {} }));

test('only a higher revision is news, and an open cash-out keeps its place', () => {
  const other = record(9, { cashOutId: 'two' });
  store().start('ada', started);
  store().observe('ada', other);
  expect(mine()).toEqual(started);
  store().observe('ada', record(2));
  store().observe('ada', record(2, { active: false }));
  store().observe('ada', record(1, { active: false }));
  expect(mine()).toEqual({ ...started, record: record(2) });
  expect(cashOutIsOpen(mine())).toBe(true);
  store().markNotified('ada', 'two');
  store().dismiss('ada', 'one');
  expect(cashOutIsOpen(mine())).toBe(false);
  store().observe('ada', other);
  expect(mine()).toEqual({
    cashOutId: 'two',
    ownerAccount: 'ada',
    createdAt: Date.parse(other.createdAt),
    record: other,
  });
  store().clear('ada', 'one');
  expect(mine()?.cashOutId).toBe('two');
});

test('one that was given up and has ended is forgotten, and never learned of', () => {
  const abandoned = record(5, { active: false, clientDismissed: true });
  store().observe('ada', abandoned);
  expect(mine()).toBeUndefined();
  store().observe('ada', record(4));
  store().observe('ada', abandoned);
  expect(mine()).toBeUndefined();
});

test('a restart finds the attempts without their records, and those of the earlier version', async () => {
  const name = 'nuvra-cash-out-attempts-v1';
  store().start('ada', { ...started, notified: true });
  store().observe('ada', record(2));
  useCashOutAttemptStore.setState({ attempts: store().attempts });
  const saved = deviceHome.fast.getItem(name) ?? '';
  useCashOutAttemptStore.setState({ attempts: {} });
  deviceHome.fast.setItem(name, saved);
  await useCashOutAttemptStore.persist.rehydrate();
  expect(mine()).toEqual({ ...started, notified: true, isKnown: true });

  const attempts = {
    ada: { withdrawalIntentId: 42, phase: 'bridging' },
    bob: { withdrawalIntentId: 43, phase: 'completed' },
    eve: { phase: 'bridging' },
  };
  deviceHome.fast.setItem(name, JSON.stringify({ state: { attempts }, version: 1 }));
  await useCashOutAttemptStore.persist.rehydrate();
  expect(store().attempts).toEqual({
    ada: { cashOutId: '42', ownerAccount: 'ada', createdAt: expect.any(Number), legacy: true },
  });
  expect(cashOutIsOpen(mine())).toBe(true);
});
