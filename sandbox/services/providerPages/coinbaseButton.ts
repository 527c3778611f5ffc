/*
 * Builds a page with a pay and a cancel button, whose script reports each step to the app as an
 * `onramp_api.` event. A click asks the server to pay. Once paid, the script looks at the order
 * every half second until it is no longer `processing`, then tells success or error.
 */
import type { RampOrder } from '../../world/ramp/rampOrders.ts';
import type { FramedPage } from './framedPage.ts';

/** Coinbase's payment button for guests: nothing but the button, as high as one. */
export function coinbaseButton({ id, quote }: RampOrder): FramedPage {
  // After a `challenged` answer the same button asks "It’s me", and the next click sends
  // `isProven: true`. Any other answer but `paid` ends in `commit_error`, and the button stays
  // disabled.
  return {
    title: quote.method.name,
    body: `<style>html { background: none } body { padding: 0; display: flex; gap: 8px } button { margin: 0; height: 64px } #cancel { width: 96px }</style>
<button class="pay" id="pay" disabled>${quote.method.name}</button><button id="cancel">Cancel</button>`,
    script: `
const tell = (name, data) => tellApp({ eventName: 'onramp_api.' + name, data });
tell('load_pending');
tell('load_success');
pay.disabled = false;
let isProven = false;
pay.onclick = async () => {
  pay.disabled = true;
  const { answer, reason } = await askServer('pay', { isProven });
  if (answer === 'challenged') {
    isProven = true;
    pay.disabled = false;
    pay.textContent = 'It’s me';
    return;
  }
  if (answer !== 'paid') return tell('commit_error', { errorMessage: reason });
  tell('commit_success', { orderId: '${id}' });
  tell('polling_start', { orderId: '${id}' });
  let status;
  while ((status = (await askServer('look')).status) === 'processing') await new Promise((resolve) => setTimeout(resolve, 500));
  if (status === 'completed') tell('polling_success', { orderId: '${id}' });
  else tell('polling_error', { errorMessage: 'The payment was returned.' });
};
cancel.onclick = () => tell('cancel');`,
  };
}
