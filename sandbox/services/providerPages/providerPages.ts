/*
 * Registers the pages where a person pays for a purchase or hands over a sale, plus the small
 * requests those pages send back. A GET finds the order or sale by the id in the path, checks that
 * the hostname fits it, and passes a page description to framedPage. The page then posts to paths
 * under its own address, such as pay, cancel, bank or look. What has happened so far is kept on
 * the order or sale, not in these handlers.
 */
import type { Context } from 'hono';
import { bodyOf, idOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { cancelRampOrder, payRampOrder, type RampOrder, rampOrderById } from '../../world/ramp/rampOrders.ts';
import {
  amountOf,
  placeRampSale,
  type RampSale,
  rampSaleById,
  receivedOf,
} from '../../world/ramp/rampSales.ts';
import { coinbaseButton } from './coinbaseButton.ts';
import { framedPage } from './framedPage.ts';
import { hostedCheckout } from './hostedCheckout.ts';
import { pageMishapLevers, pageMishapOf } from './pageMishaps.ts';
import { sellPage } from './sellPage.ts';

/** The payment providers' own pages, each on its own host: "http://transak.localhost:8787/checkout/<order>". */
export function providerPages(sandbox: Sandbox): void {
  const { app } = sandbox;
  // An unknown id gives the name "undefined.localhost", so this one comparison handles a missing
  // order as well as an order of another provider: a transak order asked for at coinbase.localhost
  // counts as not found.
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
        // Status and reason are read after the await, so a change that work makes to this order
        // shows in the reply.
        return c.json({ answer, status: order.status, reason: order.failureReason });
      } catch (error) {
        // A Refusal becomes an ordinary 200 reply with its message as the reason; other errors are
        // thrown on.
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
    // Both conditions must hold: a Coinbase order with a method that is not headless gets the
    // hosted checkout.
    const page = provider === 'coinbase' && method.isHeadless ? coinbaseButton : hostedCheckout;
    return framedPage(c, { ...page(order), mishap: pageMishapOf(sandbox, order.ownerId) });
  });
  act('pay', async (order, c) => {
    const { isProven } = await bodyOf(c);
    return payRampOrder(sandbox, order, { isProven: isProven === true });
  });
  act('cancel', cancelRampOrder);
  // Changes nothing; it lets a page read the status and reason that act adds.
  act('look', () => 'seen');

  const saleOf = (c: Context): RampSale | undefined =>
    new URL(c.req.url).hostname === 'moonpay.localhost' ? rampSaleById(sandbox, idOf(c)) : undefined;
  app.get('/sell/:id', (c) => {
    const sale = saleOf(c);
    if (!sale) return framedPage(c, { title: 'Sell', body: '<p>There is no such sale.</p>', status: 404 });
    return framedPage(c, sellPage(sale, pageMishapOf(sandbox, sale.ownerId)));
  });
  app.post('/sell/:id/bank', (c) => {
    const sale = saleOf(c);
    if (!sale) return c.json({ error: 'There is no such sale.' }, 404);
    // The page learns the deposit address from this reply, once the sale has been placed; the HTML
    // of the sale page does not hold it.
    placeRampSale(sale);
    return c.json({ depositAddress: sale.depositAddress, amount: amountOf(sale.quote) });
  });
  app.post('/sell/:id/look', (c) => {
    const sale = saleOf(c);
    // Receiving more than the quoted units counts as paid too. An unknown sale answers false
    // instead of 404.
    return c.json({ isPaid: sale !== undefined && receivedOf(sandbox, sale) >= sale.quote.units });
  });

  // The button keeps the port of the page, so from port 8787 it leads to
  // //localhost:8787/ramp/mercuryo/return.
  app.get('/test-page', (c) =>
    framedPage(c, {
      title: 'Test page',
      body: `<h1>Mercuryo’s test page</h1><p>Nothing can be bought here.</p><button id="leave">Back to the app</button>`,
      script: `leave.onclick = () => goTo('//localhost:' + location.port + '/ramp/mercuryo/return');`,
    }),
  );

  app.get('/elsewhere', (c) =>
    framedPage(c, { title: 'Elsewhere', body: '<h1>Another host</h1><p>No payment page may lead here.</p>' }),
  );
  pageMishapLevers(sandbox);
}
