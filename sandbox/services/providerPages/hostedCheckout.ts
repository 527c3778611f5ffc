/*
 * Builds the checkout page of any of the ramp providers from one template. The page asks the
 * server to pay, waits until the order is no longer processing, and speaks to the app in the
 * provider's own way. Those messages come from `TELLS`, as pieces of script that are pasted into
 * the page and run in the browser.
 */
import type { RampProvider } from '../../world/ramp/rampCatalogue.ts';
import type { RampOrder } from '../../world/ramp/rampOrders.ts';
import { totalOf } from '../../world/ramp/rampQuotes.ts';
import type { FramedPage } from './framedPage.ts';

/** How each provider tells the app: `paid` right after the payment, `delivered` once the crypto has arrived. */
const TELLS: Record<RampProvider, { paid: string; delivered?: string; cancelled?: string }> = {
  moonpay: {
    paid: `tellApp({ type: 'transaction', data: { id, status: 'waitingAuthorization' } })`,
    delivered: `tellApp({ type: 'transaction', data: { id, status: 'completed' } })`,
  },
  transak: {
    paid: `tellApp({ eventName: 'TRANSAK_ORDER_CREATED', data: { id, status: 'PROCESSING' } })`,
    delivered: `tellApp({ eventName: 'TRANSAK_ORDER_COMPLETED', data: { id, status: 'COMPLETED' } })`,
  },
  coinbase: {
    paid: `tellApp({ eventName: 'onramp_api.commit_success', data: { orderId: id } })`,
    delivered: `tellApp({ eventName: 'onramp_api.polling_success', data: { orderId: id } })`,
    cancelled: `tellApp({ eventName: 'onramp_api.cancel' })`,
  },
  // These two lead back to the app's return address.
  mercuryo: {
    paid: `goTo(back + '?id=' + id + '&status=paid')`,
    cancelled: `goTo(back + '?status=cancelled')`,
  },
  onramp: {
    paid: `tellApp({ type: 'ONRAMP_WIDGET_TX_COMPLETED', data: { orderId: id } }); goTo(back + '?orderId=' + id)`,
  },
};

/** A provider's whole checkout, for a purchase that runs on its own page. */
export function hostedCheckout({ id, quote }: RampOrder): FramedPage {
  // These values are written into the page when it is built. Afterwards the script asks the server
  // only for the order's progress, so the amounts on screen stay as they were.
  const { provider, fiatCurrency, cryptoAmount, currency, method } = quote;
  // The pieces rely on `id` and `back`, which the script below declares before it uses them. A
  // provider without a `delivered` or `cancelled` piece gets an empty string, which leaves a
  // harmless lone semicolon in the script.
  const { paid, delivered = '', cancelled = '' } = TELLS[provider];
  // A challenged payment turns the button into "It’s me", and the next click counts as proven.
  // Once paid, both buttons go, so the order can't be paid again or cancelled from here. For
  // Mercuryo, `paid` leads away at once: order 'abc' goes to
  // `/ramp/mercuryo/return?id=abc&status=paid` on localhost, at the page's own port.
  return {
    title: 'Checkout',
    body: `<h1>Pay ${totalOf(quote)} ${fiatCurrency}</h1>
<p>${method.name}. You get ${cryptoAmount} ${currency.token.symbol}. No real money moves here.</p>
<p id="news" role="status"></p>
<div id="ways"><button class="pay" id="pay">Pay</button><button id="cancel">Cancel</button></div>`,
    script: `
const id = '${id}', back = '//localhost:' + location.port + '/ramp/${provider}/return';
const say = (text) => { news.textContent = text };
let isProven = false;
pay.onclick = async () => {
  pay.disabled = true;
  const { answer, reason } = await askServer('pay', { isProven });
  pay.disabled = false;
  if (answer === 'challenged') {
    isProven = true;
    pay.textContent = 'It’s me';
    return say('Your bank wants to know that it’s you.');
  }
  if (answer !== 'paid') return say(reason);
  ways.remove();
  say('Paid. Your purchase is on its way.');
  ${paid};
  while ((await askServer('look')).status === 'processing') await new Promise((resolve) => setTimeout(resolve, 500));
  say('Your purchase has arrived.');
  ${delivered};
};
cancel.onclick = async () => {
  await askServer('cancel');
  ways.remove();
  say('Cancelled. You can close this page.');
  ${cancelled};
};`,
  };
}
