/*
 * Turns a sale into the title, HTML and browser script of its page. The script waits for the bank
 * button, fetches the deposit address and amount from the server, hands them to the app, and then
 * asks 'look' again half a second after each answer until the crypto has arrived. Values from the
 * quote are written into the script as the page is built, while the address and amount come later.
 */
import { amountOf, type RampSale } from '../../world/ramp/rampSales.ts';
import type { FramedPage } from './framedPage.ts';
import type { PageMishap } from './pageMishaps.ts';

/**
 * Ten times "bad0" makes 40 hex digits, the length of an EVM address. Under the 'other-address'
 * mishap it replaces the deposit address in both the message and the return address, so the two
 * still agree.
 */
const ELSEWHERE = `0x${'bad0'.repeat(10)}`;

/** MoonPay's page for a sale. With the bank chosen, it asks the app for the crypto: by message, then by the return address. */
export function sellPage(
  { id, quote, partnerOrderId, returnUrl }: RampSale,
  mishap?: PageMishap,
): FramedPage {
  const { currency, method, payout, fiatCurrency } = quote;
  const { token, code, network } = currency;
  // An amount of 25 goes into the message as the server sent it, but into the return address as
  // 25.00000000. The button is disabled before the first request, so a second press cannot start
  // the sale again.
  return {
    title: 'Sell',
    mishap,
    body: `<h1>Sell ${amountOf(quote)} ${token.symbol}</h1>
<p>You get ${payout} ${fiatCurrency} by ${method.name}. No real money moves here.</p>
<p id="news" role="status"></p>
<div id="ways"><button class="pay" id="bank">Pay out to Test Bank …6789</button></div>`,
    script: `
const order = ${JSON.stringify({ id, partnerOrderId })};
const say = (text) => { news.textContent = text };
bank.onclick = async () => {
  bank.disabled = true;
  const { depositAddress, amount } = await askServer('bank');
  const depositWallet = ${mishap === 'other-address' ? `'${ELSEWHERE}'` : 'depositAddress'};
  ways.remove();
  say('Waiting for your ${token.symbol}.');
  tellApp({ type: 'sellInitiated', data: { properties: {
    depositWallet, cryptoCurrencyAmount: amount, transactionId: order.id, externalTransactionId: order.partnerOrderId,
    cryptoCurrency: { code: '${code}', networkCode: '${network}', contractAddress: '${token.address}' },
    fiatCurrency: '${fiatCurrency}', fiatCurrencyAmount: ${payout},
  } } });
  // The return address has all decimals of the amount.
  goTo(${JSON.stringify(returnUrl)} + '?' + new URLSearchParams({
    depositWalletAddress: depositWallet, baseCurrencyAmount: Number(amount).toFixed(8), baseCurrencyCode: '${code}',
    transactionId: order.id, externalTransactionId: order.partnerOrderId,
  }));
  while (!(await askServer('look')).isPaid) await new Promise((resolve) => setTimeout(resolve, 500));
  say('We have your ${token.symbol}. Your payout is on its way.');
};`,
  };
}
