import { tellMoney } from '@sandbox/world/money/steering.ts';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { observePurchaseUpdates } from './purchaseUpdates';

test('only a newer revision asks for a read, and a new connection forgets the old ones', async () => {
  const { sandbox, person } = await startTestApp({ sockets: true });
  const [onChange, onLive, onMessage] = [jest.fn(), jest.fn(), jest.fn()];
  const until = (check: () => void) => waitFor(check, { timeout: 15_000 });
  const stop = observePurchaseUpdates(onChange, onLive);
  const stopCounting = nuvraTransport.onMessage(['PREDICTION_PURCHASE_CHANGED'], onMessage);
  const onSubscribed = jest.fn();
  const stopWaiting = nuvraTransport.onMessage(['PREDICTION_PURCHASE_SUBSCRIBED'], onSubscribed);

  /** How many reads these revisions ask for. Each confirmation of the subscription asks for one as well. */
  async function readsFor(...revisions: number[]) {
    await until(() => expect(onLive).toHaveBeenLastCalledWith(true));
    for (const mock of [onChange, onMessage, onSubscribed]) mock.mockClear();
    for (const revision of revisions) {
      tellMoney(sandbox, { personId: person.id, kind: 'purchase', id: 'purchase-a', revision });
    }
    await until(() => expect(onMessage).toHaveBeenCalledTimes(revisions.length));
    return onChange.mock.calls.length - onSubscribed.mock.calls.length;
  }

  try {
    expect(await readsFor(3, 2, 3, 3.5)).toBe(1);
    onLive.mockClear();
    sandbox.cutSockets();
    await until(() => expect(onLive).toHaveBeenCalledWith(false));
    expect(await readsFor(2)).toBe(1);
  } finally {
    for (const end of [stop, stopCounting, stopWaiting]) end();
  }
}, 30_000);
