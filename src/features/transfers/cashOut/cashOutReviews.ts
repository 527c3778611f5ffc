import { useAuthStore } from '@/core/auth/authStore';
import { cashPayment, reviewBatch } from '@/core/chains/venue/walletReviews';
import { compareNonce } from '@/core/hyperliquid/nonces';
import type { CashOutAuthorization } from '@/core/predictions/cashOuts/cashOutRecords';
import { Review } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { compareDomain } from '@/core/wallet/signing/typedDomain';
import { describeStruct } from '@/core/wallet/signing/typedStructs';

/** The signatures of a cash-out move what the person confirmed, and leave nobody any rights. */

type OfKind<Kind> = Extract<CashOutAuthorization, { kind: Kind }>;

/** In how much a signature costs more than is left of what the person confirmed. Asked last, as it takes some readings. */
type CompareCost = () => Promise<string | undefined>;

/** For cash that leaves the person's wallet on the venue. */
export const reviewCashOutTransfer = (
  { exactTransfer: { amount, toAddress: recipient } }: OfKind<'polymarket_source_transfer'>,
  compareCost: CompareCost,
): Review<TypedDataToSign> => {
  const wallet = useAuthStore.getState().user?.polymarketProxyAddress;
  const payment = cashPayment({ subject: 'cash-out', wallet, recipient, most: BigInt(amount) });
  return reviewBatch({
    ...payment,
    async compare(calls) {
      const differences = await payment.compare(calls);
      return differences.length > 0 ? differences : [await compareCost()];
    },
  });
};

const SEND =
  'HyperliquidTransaction:UsdSend(string hyperliquidChain,string destination,string amount,uint64 time)';

/** For cash on the exchange that has to join the rest first. */
export const reviewConsolidation = (
  { action }: OfKind<'hip4_send_asset'>,
  compareCost: CompareCost,
): Review<TypedDataToSign> =>
  new Review('cash-out', async ({ domain, types, primaryType }) => {
    const { EIP712Domain: _, ...structs } = types;
    const struct = describeStruct(structs, primaryType);
    const differences = [
      ...compareDomain({ domain, types }, HYPERLIQUID_DOMAIN),
      struct !== SEND && `a ${struct}`,
      compareNonce(action.time),
    ].filter((difference) => typeof difference === 'string');
    return differences.length > 0 ? differences : [await compareCost()];
  });

/** For whom people sign what moves their money on Hyperliquid. */
export const HYPERLIQUID_DOMAIN = {
  name: 'HyperliquidSignTransaction',
  version: '1',
  chainId: 421614,
  verifyingContract: '0x0000000000000000000000000000000000000000',
} as const;
