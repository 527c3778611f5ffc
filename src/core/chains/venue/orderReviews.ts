import { isRecord, type UnknownRecord } from '@/core/records';
import { IS_LOCAL_BACKEND } from '@/core/sdk/environment';
import { translate } from '@/core/translate';
import { ROUNDING } from '@/core/wallet/signing/costRoom';
import { NotReviewedError, Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { outermostType, type TypedDataTypes } from '@/core/wallet/signing/signWithMPC';
import { compareDomain } from '@/core/wallet/signing/typedDomain';
import { describeStruct, readSignedFields } from '@/core/wallet/signing/typedStructs';
import { COMBO_CONTRACTS } from './comboContract';
import {
  getShareKind,
  getShareOrderDomain,
  POLYMARKET_CHAIN_ID,
  POLYMARKET_CONTRACTS,
  POLYMARKET_ORDER_TYPES,
  POLYMARKET_POLY_1271_TYPED_DATA_SIGN_TYPES,
  POLYMARKET_ZERO_BYTES32,
} from './polymarket';

type Differences = readonly (string | false | undefined)[];

/** What an order binds its maker to. Amounts are in millionths: dollars and shares for a buy, the other way for a sale. */
interface SignedOrder {
  /** 0 buys, 1 sells. */
  side: number;
  tokenId: bigint;
  gives: bigint;
  gets: bigint;
}

export interface ReviewedOrder {
  /** For reports: "order", "purchase". */
  subject: string;
  /** The wallets that may pay. */
  makers: readonly (string | null | undefined)[];
  /** Lists in what the order does more, or something else. */
  compare(order: SignedOrder): Differences;
  /** Combos are traded by a contract of their own. */
  isCombo?: boolean;
}

/** Typed data in the form of either kind of key. */
export interface OrderData {
  domain: object;
  types: TypedDataTypes;
  primaryType?: string;
  message: UnknownRecord;
}

/**
 * An order names no fee: the venue takes what it has agreed with the order's builder, beside the amounts. So it is nobody
 * but the one that the build names. A build that names none has to leave it to the backend. The sandbox has none.
 */
const BUILDER =
  process.env.EXPO_PUBLIC_POLYMARKET_BUILDER?.toLowerCase() ||
  (IS_LOCAL_BACKEND ? POLYMARKET_ZERO_BYTES32 : undefined);

const mayEarn = (builder: unknown): boolean =>
  !BUILDER || [POLYMARKET_ZERO_BYTES32, BUILDER].includes(String(builder).toLowerCase());

/** For an order that a key signs on the venue. */
export const reviewOrder = <Data extends OrderData>(reviewed: ReviewedOrder) =>
  new Review<Data>(reviewed.subject, (typedData) => {
    const order = readOrder(typedData);
    const isOwn = (address: unknown) => reviewed.makers.some((one) => sameEvmAddress(String(address), one));
    return [
      ...compareForm(
        typedData,
        reviewed.isCombo ? comboDomainOf(typedData) : marketDomainOf(typedData, readWhole(order.tokenId)),
      ),
      !isOwn(order.maker) && `paid by ${order.maker}`,
      !mayEarn(order.builder) && `builder ${order.builder}`,
      ...reviewed.compare({
        side: Number(order.side),
        tokenId: readWhole(order.tokenId),
        gives: readWhole(order.makerAmount),
        gets: readWhole(order.takerAmount),
      }),
    ];
  });

/** A deposit wallet signs the order inside an envelope; any other wallet signs it as it is. */
function readOrder({ types: { EIP712Domain: _, ...types }, primaryType, message }: OrderData): UnknownRecord {
  const outermost = outermostType(types);
  // Some keys sign what they are told is the outermost type, others find it themselves.
  if (primaryType && primaryType !== outermost) throw new Error(`${primaryType} is not the outermost type`);
  const isWrapped = outermost === 'TypedDataSign' && types.TypedDataSign?.some(isOrderInside);
  const order = isWrapped ? message.contents : message;
  if (!(isWrapped || outermost === 'Order') || !isRecord(order)) throw new Error(`${outermost} is no order`);
  return readSignedFields(types, 'Order', order);
}

const isOrderInside = ({ name, type }: { name: string; type: string }) =>
  name === 'contents' && type === 'Order';

const readWhole = (value: unknown): bigint => BigInt(value as string);

const FORMS = [
  describeStruct(POLYMARKET_ORDER_TYPES, 'Order'),
  describeStruct(POLYMARKET_POLY_1271_TYPED_DATA_SIGN_TYPES, 'TypedDataSign'),
];

function compareForm(
  { domain, types }: OrderData,
  expected: Parameters<typeof compareDomain>[1],
): Differences {
  const { EIP712Domain: _, ...own } = types;
  const struct = describeStruct(own, outermostType(own));
  return [...compareDomain({ domain, types }, expected), !FORMS.includes(struct) && `a ${struct}`];
}

function marketDomainOf({ domain }: OrderData, tokenId: bigint) {
  // Nobody here knows yet which exchange trades it.
  if (getShareKind(tokenId) === 'unknown') {
    const message = translate(
      'trade.unknownMarket',
      'Nuvra doesn’t know this kind of market yet. Update the app to trade it.',
    );
    throw new NotReviewedError('order', [`share ${tokenId}`], message);
  }
  const { verifyingContract } = domain as UnknownRecord;
  return getShareOrderDomain(
    tokenId,
    sameEvmAddress(String(verifyingContract), POLYMARKET_CONTRACTS.NEG_RISK_EXCHANGE),
  );
}

/** What that contract calls itself is its own affair. */
function comboDomainOf({ domain }: OrderData) {
  const { name, version, verifyingContract } = domain as Record<string, string | undefined>;
  const known = COMBO_CONTRACTS.find((contract) => sameEvmAddress(verifyingContract, contract));
  return {
    name,
    version,
    chainId: POLYMARKET_CHAIN_ID,
    verifyingContract: known ?? 'the contract of combos',
  };
}

const MILLION = 1_000_000n;

interface OrderLimits {
  side: 0 | 1;
  tokenId: string | undefined;
  /** The most that may be given, in millionths. */
  most: bigint;
  /** Per share, in millionths of a dollar: the most for a buy, the least for a sale. */
  price: bigint;
}

/** Never more out, nor less in for it, than was agreed to. */
export function compareTrade(order: SignedOrder, { side, tokenId, most, price }: OrderLimits): Differences {
  const { gives, gets } = order;
  const isTooDear =
    side === 0
      ? gives > ((gets + ROUNDING) * price) / MILLION + ROUNDING
      : gets + ROUNDING < (gives * price) / MILLION;
  return [
    order.side !== side && `side ${order.side}`,
    tokenId !== undefined && order.tokenId !== BigInt(tokenId) && `token ${order.tokenId}`,
    // Whoever sells all that they hold cannot give a hundredth more.
    gives > most + (side === 0 ? ROUNDING : 0n) && `gives ${gives} instead of ${most}`,
    isTooDear && `gets ${gets} for ${gives}, at a limit of ${price}`,
  ];
}
