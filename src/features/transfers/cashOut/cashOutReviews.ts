import { useAuthStore } from '@/core/auth/authStore';
import { cashPayment, reviewBatch } from '@/core/chains/venue/walletReviews';
import { isUnifiedAbstraction } from '@/core/hyperliquid/cash/cashState';
import { SPOT_USDC } from '@/core/hyperliquid/cash/usdc';
import { compareNonce } from '@/core/hyperliquid/nonces';
import { fetchUserAbstraction } from '@/core/hyperliquid/userState/queries';
import { type CashOutAuthorization, SEND_ASSET, USD_SEND } from '@/core/predictions/cashOuts/cashOutRecords';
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

/** What the exchange reads of a payment, and the field by which it takes each only once. */
const SENDS = {
  [USD_SEND]: {
    fields: 'string hyperliquidChain,string destination,string amount,uint64 time',
    nonce: 'time',
  },
  [SEND_ASSET]: {
    fields:
      'string hyperliquidChain,string destination,string sourceDex,string destinationDex,string token,string amount,string fromSubAccount,uint64 nonce',
    nonce: 'nonce',
  },
} as const;

export const readSendNonce = ({ action, eip712PrimaryType }: OfKind<'hip4_send_asset'>): unknown =>
  action[SENDS[eip712PrimaryType].nonce];

/** For cash on the exchange that has to join the rest first. */
export const reviewConsolidation = (
  asked: OfKind<'hip4_send_asset'>,
  owner: string,
  compareCost: CompareCost,
): Review<TypedDataToSign> =>
  new Review('cash-out', async ({ domain, types, primaryType }) => {
    const { EIP712Domain: _, ...structs } = types;
    const struct = describeStruct(structs, primaryType);
    const { eip712PrimaryType: name } = asked;
    const differences = [
      ...compareDomain({ domain, types }, HYPERLIQUID_DOMAIN),
      struct !== `${name}(${SENDS[name].fields})` && `a ${struct}`,
      compareNonce(readSendNonce(asked)),
      ...(name === SEND_ASSET ? await compareAsset(asked, owner) : []),
    ].filter((difference) => typeof difference === 'string');
    return differences.length > 0 ? differences : [await compareCost()];
  });

/** Of all that lies on the exchange, only the person's own dollars may leave. */
async function compareAsset({ action }: OfKind<'hip4_send_asset'>, owner: string) {
  const { token, sourceDex, fromSubAccount } = action;
  return [
    !['USDC', `USDC:${SPOT_USDC}`].includes(String(token)) && `token ${token}`,
    fromSubAccount !== '' && `from ${fromSubAccount}`,
    sourceDex !== 'spot' && !(sourceDex === '' && (await mayPayFromPerps(owner))) && `out of ${sourceDex}`,
  ];
}

/** Unified accounts pay out of spot alone. Where the exchange doesn't tell, it decides itself. */
const mayPayFromPerps = (owner: string): Promise<boolean> =>
  fetchUserAbstraction(owner).then(
    (mode) => !isUnifiedAbstraction(mode),
    () => true,
  );

/** For whom people sign what moves their money on Hyperliquid. */
export const HYPERLIQUID_DOMAIN = {
  name: 'HyperliquidSignTransaction',
  version: '1',
  chainId: 421614,
  verifyingContract: '0x0000000000000000000000000000000000000000',
} as const;
