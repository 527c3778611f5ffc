/*
 * Tests transfers over the bridge in both directions between Hyperliquid and Base. A withdrawal
 * follows the quote's two steps, first a signed authorization and then a signed payment on the
 * exchange; a deposit is a plain transfer to the quoted address. Each test then moves the
 * sandbox's clock on until the transfer is settled, and compares balances with what the quote
 * promised.
 */
import { parseSignature } from 'viem';
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox.ts';
import { type ExchangeTrader, exchangeTrader, newWallet, ORIGIN } from '../../testing/exchangeTrader.ts';
import { balanceOf, transfer } from '../../world/chains/ledger.ts';
import { tokenBySymbol } from '../../world/chains/tokens.ts';
import { steerHabits } from '../../world/money/habits.ts';
import type { TypedData } from '../../world/money/signatures.ts';

interface Step<Data> {
  requestId: string;
  depositAddress: string;
  items: [{ data: Data }];
}
/**
 * The bridge calls the signed content value, where the wallet expects message, so the test copies
 * it over before signing.
 */
type Authorization = Step<{
  sign: TypedData & { value: TypedData['message'] };
  post: { endpoint: string; body: unknown };
}>;
type Payment = Step<{
  action: { type: string; parameters: object };
  nonce: number;
  eip712Types: TypedData['types'];
  eip712PrimaryType: string;
}>;
type Quote<Steps> = { steps: Steps; details: { currencyOut: { amount: string; amountFormatted: string } } };

const BASE_USDC = tokenBySymbol('base', 'USDC').asset;
const PERPS_USDC = `0x${'0'.repeat(32)}`;
const SPOT_USDC = '0x6d1e7cde53ba9467b783cb7c530ce054';

let passed: number;
let sandbox: ConnectedSandbox;
let trader: ExchangeTrader;
// The clock function reads passed on each call, so raising it later moves the sandbox's time on
// without any waiting.
beforeEach(() => {
  passed = 0;
  sandbox = connectSandbox({ now: () => Date.now() + passed });
  steerHabits(sandbox, []);
  trader = exchangeTrader(sandbox);
});
afterEach(() => sandbox.disconnect());

const post = (path: string, body: unknown) =>
  fetch(`${ORIGIN}${path}`, { method: 'POST', body: JSON.stringify(body) });

/**
 * Asks for the status at once, after 6 seconds and after 10, and returns only the last answer.
 */
async function finalStatus({ requestId }: Step<unknown>) {
  const read = () => trader.backend<{ status: string }>(`/relay/status/${requestId}`);
  await read();
  passed += 6000;
  await read();
  // What can't be delivered has failed for a moment before it is back.
  passed += 4000;
  return (await read()).status;
}

test.each([
  { signer: 'the owner', answer: 200, status: 'success', spot: '27.5' },
  { signer: 'a stranger', answer: 400, status: 'refund', spot: '40' },
])('a withdrawal that $signer authorizes ends in $status', async ({ answer, status, spot }) => {
  const { user, wallet } = trader;
  const before = balanceOf(sandbox, 'base', user, BASE_USDC);
  const { steps, details } = await trader.backend<Quote<[Authorization, Payment]>>('/relay/quote', {
    user,
    originChainId: 1337,
    originCurrency: SPOT_USDC,
    destinationChainId: 8453,
    destinationCurrency: BASE_USDC,
    amount: '1250000000',
  });

  const { sign, post: target } = steps[0].items[0].data;
  // Both rows sign the same data and differ only in the wallet, so a 400 comes from the wrong
  // signer and not from a changed message.
  const proof = await (answer === 200 ? wallet : newWallet()).signTypedData({ ...sign, message: sign.value });
  expect((await post(`/relay${target.endpoint}?signature=${proof}`, target.body)).status).toBe(answer);

  const { action, nonce, eip712Types: types, eip712PrimaryType: primaryType } = steps[1].items[0].data;
  const message = { ...action.parameters, nonce };
  const verifyingContract = `0x${'0'.repeat(40)}` as const;
  // This chainId and the signatureChainId posted below are the same number: 0x66eee is 421614.
  const domain = { name: 'HyperliquidSignTransaction', version: '1', chainId: 421614, verifyingContract };
  // The owner signs the payment in both rows. Its v is turned into a number below because
  // JSON.stringify throws on a bigint.
  const { r, s, v } = parseSignature(await wallet.signTypedData({ domain, types, primaryType, message }));
  await post('/hyperliquid/exchange', {
    action: { type: action.type, ...message, signatureChainId: '0x66eee' },
    nonce,
    signature: { r, s, v: Number(v) },
  });
  // The exchange takes the payment even if the authorization was refused: 1250000000 units at 8
  // decimals are 12.5, and 40 less 12.5 leaves 27.5. Only a refund brings it back to 40.
  expect(trader.view().spot).toBe('27.5');

  expect(await finalStatus(steps[1])).toBe(status);
  expect(trader.view().spot).toBe(spot);
  const arrived = balanceOf(sandbox, 'base', user, BASE_USDC) - before;
  expect(String(arrived)).toBe(status === 'success' ? details.currencyOut.amount : '0');
});

// The last entry is what that place holds before the deposit, to which the quoted amount is added.
test.each([
  ['perps', PERPS_USDC, 0],
  ['spot', SPOT_USDC, 40],
] as const)('a deposit from Base arrives in %s, if that was asked for', async (place, currency, before) => {
  const { user } = trader;
  const { steps, details } = await trader.backend<Quote<[Step<unknown>]>>('/relay/deposit-address-quote', {
    user,
    refundTo: user,
    originChainId: 8453,
    originCurrency: BASE_USDC,
    destinationChainId: 1337,
    destinationCurrency: currency,
    amount: '10000000',
  });
  // Sends exactly the quoted amount, 10 USDC at 6 decimals, straight on the ledger and with
  // nothing to sign.
  transfer(sandbox, {
    chain: 'base',
    asset: BASE_USDC,
    from: user,
    to: steps[0].depositAddress,
    amount: 10_000_000n,
  });
  expect(await finalStatus(steps[0])).toBe('success');
  // Adding decimal fractions as floats can be slightly off, hence the comparison to 8 places.
  expect(Number(trader.view()[place])).toBeCloseTo(before + Number(details.currencyOut.amountFormatted), 8);
});
