import { ALL_WAYS, openPayment } from './payOnce.fixture';

/** What keeps the app from hearing of a payment. */
const MISHAPS = {
  'its page breaks off': ({ breakOff }) => breakOff(),
  'its sheet is closed': ({ closeSheet }) => closeSheet(),
  'nobody can be asked for a while': async ({ sandbox, closeSheet }) => {
    sandbox.faults.add({ kind: 'error', method: 'GET', path: LOOK_UPS, status: 503, times: 3 });
    await closeSheet();
  },
  'the app is restarted': async ({ signOut, signIn }) => {
    await signOut();
    await signIn();
  },
} satisfies Record<string, (payment: Awaited<ReturnType<typeof openPayment>>) => Promise<unknown>>;

const LOOK_UPS = /\/api\/ramp\/(orders|coinbase\/order|moonpay\/funding)\//;

describe.each(ALL_WAYS)('%s takes one payment, whoever insists,', (way) => {
  test.each(Object.entries(MISHAPS))('when %s', async (_name, mishap) => {
    const payment = await openPayment(way);
    await payment.paySilently();
    await mishap(payment);
    await payment.insist();
    expect(payment.orders().map(({ paidAt }) => paidAt !== undefined)).toEqual([true]);
    expect(payment.checkouts()).toBe(1);
  });
});
