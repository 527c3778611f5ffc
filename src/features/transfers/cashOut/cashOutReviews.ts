import { useAuthStore } from '@/core/auth/authStore';
import { cashPayment, reviewBatch } from '@/core/chains/venue/walletReviews';
import { compareNonce } from '@/core/hyperliquid/nonces';
import type { CashOutAuthorization } from '@/core/predictions/cashOuts/cashOutRecords';
import { createPersonStore } from '@/core/stores/createStore';
import { toBaseUnits } from '@/core/wallet/secure/enteredAmount';
import { Review } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { compareDomain } from '@/core/wallet/signing/typedDomain';
import { describeStruct } from '@/core/wallet/signing/typedStructs';

/** The signatures of a cash-out move what the person confirmed, all of them together, and leave nobody any rights. */

type OfKind<Kind> = Extract<CashOutAuthorization, { kind: Kind }>;

/**
 * By cash-out: what has been signed for it, in base units. Of transfers with the same number only one can happen, so they
 * count once.
 */
const signed = createPersonStore<Record<string, Record<string, bigint>>>(() => ({}));

const entryOf = (authorization: CashOutAuthorization): [transfer: string, amount: bigint] =>
  authorization.kind === 'hip4_send_asset'
    ? [`exchange ${authorization.action.time}`, toBaseUnits(String(authorization.action.amount), 6)]
    : [`venue ${authorization.typedData.message?.nonce}`, BigInt(authorization.exactTransfer.amount)];

/** Remembers that this was signed. */
export function noteSigned(cashOutId: string, authorization: CashOutAuthorization): void {
  const [transfer, amount] = entryOf(authorization);
  signed.setState({ [cashOutId]: { ...signed.getState()[cashOutId], [transfer]: amount } });
}

/**
 * For whoever presses to go on: what was signed may have been lost on its way, or run out, and is then asked for anew. Never
 * without a press, or a backend could have the same amount signed again and again.
 */
export function countAnew(cashOutId: string): void {
  signed.setState({ [cashOutId]: {} });
}

/** In how much this is more than the person confirmed, in base units, with what was signed before. */
function compareSum(
  cashOutId: string,
  authorization: CashOutAuthorization,
  confirmed: bigint,
): string | false {
  const [transfer, amount] = entryOf(authorization);
  const [pocket = ''] = transfer.split(' ');
  const others = Object.entries(signed.getState()[cashOutId] ?? {}).filter(
    ([name]) => name !== transfer && name.startsWith(pocket),
  );
  const sum = others.reduce((total, [, earlier]) => total + earlier, amount);
  return sum > confirmed && `${sum} instead of ${confirmed}`;
}

/** For cash that leaves the person's wallet on the venue. */
export const reviewCashOutTransfer = (
  cashOutId: string,
  authorization: OfKind<'polymarket_source_transfer'>,
  confirmed: bigint,
): Review<TypedDataToSign> => {
  const { amount, toAddress: recipient } = authorization.exactTransfer;
  const wallet = useAuthStore.getState().user?.polymarketProxyAddress;
  const payment = cashPayment({ subject: 'cash-out', wallet, recipient, most: BigInt(amount) });
  return reviewBatch({
    ...payment,
    compare: async (calls) => [
      compareSum(cashOutId, authorization, confirmed),
      ...(await payment.compare(calls)),
    ],
  });
};

const SEND =
  'HyperliquidTransaction:UsdSend(string hyperliquidChain,string destination,string amount,uint64 time)';

/** Bringing cash from the exchange to the venue costs something. */
const withBridgeFee = (amount: bigint): bigint => amount + amount / 10n + 5_000_000n;

/** For cash on the exchange that has to join the rest first. */
export const reviewConsolidation = (
  cashOutId: string,
  authorization: OfKind<'hip4_send_asset'>,
  confirmed: bigint,
): Review<TypedDataToSign> =>
  new Review('cash-out', ({ domain, types, primaryType }) => {
    const { EIP712Domain: _, ...structs } = types;
    const struct = describeStruct(structs, primaryType);
    return [
      ...compareDomain({ domain, types }, HYPERLIQUID_DOMAIN),
      struct !== SEND && `a ${struct}`,
      compareNonce(authorization.action.time),
      compareSum(cashOutId, authorization, withBridgeFee(confirmed)),
    ];
  });

/** For whom people sign what moves their money on Hyperliquid. */
export const HYPERLIQUID_DOMAIN = {
  name: 'HyperliquidSignTransaction',
  version: '1',
  chainId: 421614,
  verifyingContract: '0x0000000000000000000000000000000000000000',
} as const;
