import type { Context } from 'hono';
import { bodyOf, idOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { cancelRampOrder, payRampOrder, type RampOrder, rampOrderById } from '../../world/ramp/rampOrders.ts';
import { coinbaseButton } from './coinbaseButton.ts';
import { framedPage } from './framedPage.ts';
import { hostedCheckout } from './hostedCheckout.ts';
import { pageMishapLevers, pageMishapOf } from './pageMishaps.ts';

/** The payment providers' own pages, each on its own host: "http://transak.localhost:8787/checkout/<order>". */
export function providerPages(sandbox: Sandbox): void {
  const { app } = sandbox;
  const orderOf = (c: Context): RampOrder | undefined => {
    const order = rampOrderById(sandbox, idOf(c));
    return new URL(c.req.url).hostname === `${order?.quote.provider}.localhost` ? order : undefined;
  };
  /** A page's own requests: the order as it stands afterwards. */
  const act = (path: string, work: (order: RampOrder, c: Context) => unknown) =>
    app.post(`/checkout/:id/${path}`, async (c) => {
      const order = orderOf(c);
      if (!order) return c.json({ error: 'There is no such checkout.' }, 404);
      try {
        const answer = await work(order, c);
        return c.json({ answer, status: order.status, reason: order.failureReason });
      } catch (error) {
        if (error instanceof Refusal) return c.json({ answer: 'refused', reason: error.message });
        throw error;
      }
    });

  app.get('/checkout/:id', (c) => {
    const order = orderOf(c);
    if (!order) {
      return framedPage(c, { title: 'Checkout', body: '<p>There is no such checkout.</p>', status: 404 });
    }
    const { provider, method } = order.quote;
    const page = provider === 'coinbase' && method.isHeadless ? coinbaseButton : hostedCheckout;
    return framedPage(c, { ...page(order), mishap: pageMishapOf(sandbox, order.ownerId) });
  });
  act('pay', async (order, c) => {
    const { isProven } = await bodyOf(c);
    return payRampOrder(sandbox, order, { isProven: isProven === true });
  });
  act('cancel', cancelRampOrder);
  act('look', () => 'seen');

  app.get('/elsewhere', (c) =>
    framedPage(c, { title: 'Elsewhere', body: '<h1>Another host</h1><p>No payment page may lead here.</p>' }),
  );
  pageMishapLevers(sandbox);
}
