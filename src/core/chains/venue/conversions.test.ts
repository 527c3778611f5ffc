import { STRANGER } from '@test/alterFields';
import { bridgePayment } from './bridgePayment';
import { POLYMARKET_CONTRACTS } from './polymarket';
import type { VenueWalletCall } from './walletCalls';
import { cashPayment, type ReviewedCalls, theseCalls } from './walletReviews';

const WALLET = '0x2222222222222222222222222222222222222222';
const RECIPIENT = '0x5555555555555555555555555555555555555555';
const { PUSD, USDCE, COLLATERAL_OFFRAMP, COLLATERAL_ONRAMP } = POLYMARKET_CONTRACTS;
const AMOUNT = 2_500_000n;

const callOf = (to: string, selector: string, ...words: (string | bigint)[]): VenueWalletCall => ({
  to,
  data: selector + words.map((word) => BigInt(word).toString(16).padStart(64, '0')).join(''),
  value: '0',
});
const approve = (token: string, spender: string, amount = AMOUNT) =>
  callOf(token, '0x095ea7b3', spender, amount);
const unwrap = (receiver: string) => callOf(COLLATERAL_OFFRAMP, '0x8cc7104f', USDCE, receiver, AMOUNT);
const pay = callOf(USDCE, '0xa9059cbb', RECIPIENT, AMOUNT);

const REVIEWS: [string, ReviewedCalls][] = [
  ['a payment', cashPayment({ subject: 'payment', wallet: WALLET, recipient: RECIPIENT, most: AMOUNT })],
  ['a payment to a bridge', bridgePayment({ subject: 'payment', wallet: WALLET, most: AMOUNT })],
  ['calls that were asked for', theseCalls('calls', WALLET, [unwrap(WALLET), pay])],
];

test.each(REVIEWS)(
  'in %s, cash may become dollars first, with the approval that this takes',
  async (_, reviewed) => {
    const isSigned = async (...calls: VenueWalletCall[]) =>
      [...(await reviewed.compare(calls))].every((one) => typeof one !== 'string');
    const verdicts = {
      exact: await isSigned(approve(PUSD, COLLATERAL_OFFRAMP), unwrap(WALLET), pay),
      withoutLimit: await isSigned(approve(PUSD, COLLATERAL_OFFRAMP, 2n ** 256n - 1n), unwrap(WALLET), pay),
      forSomebodyElse: await isSigned(approve(PUSD, STRANGER), unwrap(WALLET), pay),
      ofAnotherToken: await isSigned(approve(PUSD, COLLATERAL_ONRAMP), unwrap(WALLET), pay),
      intoAnotherWallet: await isSigned(approve(PUSD, COLLATERAL_OFFRAMP), unwrap(STRANGER), pay),
    };
    expect(verdicts).toEqual({
      exact: true,
      withoutLimit: true,
      forSomebodyElse: false,
      ofAnotherToken: false,
      intoAnotherWallet: false,
    });
  },
);
