import { PREDICTION_CONDITION_SETTLEMENT_MANIFEST } from '@/core/predictions/accounts/accountOperations';
import { readList, type UnknownRecord } from '@/core/records';
import { partedByCommas } from '@/core/sdk/environment';
import { signingNow } from '@/core/serverClock';
import { Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { outermostType, type TypedDataToSign, type TypedDataTypes } from '@/core/wallet/signing/signWithMPC';
import { compareDomain } from '@/core/wallet/signing/typedDomain';
import { describeStruct } from '@/core/wallet/signing/typedStructs';
import { readTokenCall } from '../evm/readTokenCall';
import { POLYGON_NATIVE_USDC_ADDRESS } from '../polygonTokens';
import { isAgreedApproval, needAgreement } from './agreedApprovals';
import type { UnknownApproval } from './approvalQuestion';
import { findMissingApprovals } from './missingApprovals';
import {
  POLYMARKET_CHAIN_ID,
  POLYMARKET_CONTRACTS,
  POLYMARKET_DEPOSIT_WALLET_DOMAIN_NAME,
  POLYMARKET_DEPOSIT_WALLET_DOMAIN_VERSION,
} from './polymarket';
import type { VenueWalletCall } from './walletCalls';

type Differences = readonly (string | false | undefined)[];

/** What the person has looked at, or what a step is for, in calls of a wallet on the venue. */
export interface ReviewedCalls {
  /** What the calls are, for reports: "withdrawal". */
  subject: string;
  /** The wallet that makes them. When nobody knows it, any will do: only the person's own obey their key. */
  wallet: string | null | undefined;
  /** Lists in what calls do more than that, or something else. */
  compare(calls: readonly VenueWalletCall[]): Differences | Promise<Differences>;
  /** The calls themselves, each possible form of them. A Safe's owner may get no more than their hash to see. */
  known?: readonly (readonly VenueWalletCall[])[];
  /** Further ones that have to be looked up first. */
  findKnown?(): Promise<readonly (readonly VenueWalletCall[])[]>;
  /** For the hash of calls that nobody knows. Without it, none is signed. */
  compareHash?(hash: string): Differences;
}

/** These very calls, and no others. */
export const theseCalls = (
  subject: string,
  wallet: string | null | undefined,
  wanted: readonly Partial<VenueWalletCall>[],
): ReviewedCalls => {
  const known = wanted.map(({ to = '', data, value }) => ({ to, data: data || '0x', value: value || '0' }));
  return {
    subject,
    wallet,
    known: [known],
    compare(all) {
      // What a conversion needs, the backend may have approved by itself.
      const calls = all.filter((call) => !isForConversion(call));
      const asked = known.filter((call) => !isForConversion(call));
      return [
        calls.length !== asked.length && `${calls.length} calls instead of ${asked.length}`,
        ...calls.map((call, index) => !isSameCall(call, asked[index]) && describeCall(call)),
      ];
    },
  };
};

interface CashPayment {
  subject: string;
  wallet: string | null | undefined;
  recipient: string;
  /** At most so much, in base units. */
  most: bigint;
}

/** One payment of the wallet's cash to somebody. Cash may become USDC.e in the same wallet before. */
export const cashPayment = ({ subject, wallet, recipient, most }: CashPayment): ReviewedCalls => ({
  subject,
  wallet,
  compare(calls) {
    const payments = calls.filter((call) => !isOwnConversion(call, wallet));
    const call = payments[0] && readTokenCall(payments[0].data);
    const isPayment =
      payments.length === 1 &&
      VENUE_DOLLARS.some((token) => sameEvmAddress(payments[0]?.to, token)) &&
      BigInt(payments[0]?.value ?? 0) === 0n &&
      call?.does === 'transfer' &&
      sameEvmAddress(call.to, recipient) &&
      call.amount <= most;
    return isPayment ? [] : [`no payment of ${most} to ${recipient}`, ...payments.map(describeCall)];
  },
});

/** The kinds of cash that wallets on the venue hold. */
export const VENUE_DOLLARS = [POLYMARKET_CONTRACTS.PUSD, POLYMARKET_CONTRACTS.USDCE];

/** What turns each kind of cash into the other, and its call for that: wrap and unwrap, both `(asset, to, amount)`. */
const CONVERSIONS = [
  { token: POLYMARKET_CONTRACTS.USDCE, contract: POLYMARKET_CONTRACTS.COLLATERAL_ONRAMP, call: '0x62355638' },
  { token: POLYMARKET_CONTRACTS.PUSD, contract: POLYMARKET_CONTRACTS.COLLATERAL_OFFRAMP, call: '0x8cc7104f' },
] as const;

/** Whether a call turns cash into the other kind of it, for `receiver`. */
export const isConversionFor = (
  { to, value, data }: VenueWalletCall,
  receiver: string | null | undefined,
): boolean =>
  CONVERSIONS.some(({ contract, call }) => sameEvmAddress(to, contract) && data.startsWith(call)) &&
  data.length === 10 + 3 * 64 &&
  BigInt(value) === 0n &&
  sameEvmAddress(`0x${data.slice(10 + 64 + 24, 10 + 128)}`, receiver);

/** Lets one of these contracts take what it is to convert. It can do nothing else with it. */
function isForConversion({ to, value, data }: VenueWalletCall): boolean {
  const call = readTokenCall(data);
  return (
    call?.does === 'approve' &&
    BigInt(value) === 0n &&
    CONVERSIONS.some(
      ({ token, contract }) => sameEvmAddress(to, token) && call.spender === contract.toLowerCase(),
    )
  );
}

/** Whether a call only changes the kind of the wallet's own cash, or is the approval for that. */
export const isOwnConversion = (call: VenueWalletCall, wallet: string | null | undefined): boolean =>
  isConversionFor(call, wallet) || isForConversion(call);

/**
 * Approvals for the venue's own contracts to trade with what the wallet holds. About others, and about what nobody can read, the
 * person decides: ask them by `askingPerson`.
 */
export const venueApprovals = (wallet: string | null | undefined): ReviewedCalls => ({
  subject: 'trading approvals',
  wallet,
  compare(calls) {
    const others = calls.filter((call) => !isVenueApproval(call));
    const approvals = others.map(readApproval);
    const differences = others.filter((_, index) => !approvals[index]).map(describeCall);
    if (differences.length === 0) needAgreement({ approvals: approvals.filter((one) => one !== undefined) });
    return differences;
  },
  findKnown: () => findMissingApprovals(wallet ?? ''),
  compareHash(hash) {
    needAgreement({ hash, wallet: wallet ?? '' });
    return [];
  },
});

const { chainId: _, ...SETTLEMENT_CONTRACTS } = PREDICTION_CONDITION_SETTLEMENT_MANIFEST;
/** The venue may add contracts: a build can name them before the app knows them. */
const MORE_CONTRACTS = partedByCommas(process.env.EXPO_PUBLIC_VENUE_CONTRACTS || '');
const VENUE_CONTRACTS = new Set(
  [
    ...Object.values(POLYMARKET_CONTRACTS),
    ...Object.values(SETTLEMENT_CONTRACTS),
    POLYGON_NATIVE_USDC_ADDRESS,
    ...MORE_CONTRACTS,
  ].map((address) => address.toLowerCase()),
);
export const isVenueContract = (address: string): boolean => VENUE_CONTRACTS.has(address.toLowerCase());

function readApproval({ to, value, data }: VenueWalletCall): UnknownApproval | undefined {
  const call = readTokenCall(data);
  const taker =
    (call?.does === 'approve' && call.spender) || (call?.does === 'setApprovalForAll' && call.operator);
  return taker && BigInt(value) === 0n ? { holder: to.toLowerCase(), taker } : undefined;
}

/** An approval that costs nothing: for the venue's own contracts, or for one that the person has agreed to. */
export function isVenueApproval(call: VenueWalletCall): boolean {
  const approval = readApproval(call);
  if (!approval) return false;
  return (isVenueContract(approval.taker) && isVenueContract(approval.holder)) || isAgreedApproval(approval);
}

const isSameCall = (one: VenueWalletCall, other: VenueWalletCall | undefined): boolean =>
  other !== undefined &&
  sameEvmAddress(one.to, other.to) &&
  one.data.toLowerCase() === other.data.toLowerCase() &&
  BigInt(one.value) === BigInt(other.value);

export function describeCall({ to, value, data }: VenueWalletCall): string {
  const { does = data.slice(0, 10), ...details } = readTokenCall(data) ?? {};
  const money = BigInt(value) > 0n ? ` with ${value} wei` : '';
  return [`${does} at ${to}${money}`, ...Object.values(details)].join(' ');
}

const BATCH =
  'Batch(address wallet,uint256 nonce,uint256 deadline,Call[] calls)Call(address target,uint256 value,bytes data)';

interface TypedData {
  domain: object;
  types: TypedDataTypes;
  primaryType?: string;
  message: UnknownRecord;
}

/**
 * Far more than anybody needs to send a batch. One that ran out much later could still be sent when its owner has long tried
 * again.
 */
const MOST_SECONDS = 2 * 86_400;

export const isTooLate = (deadline: unknown): boolean =>
  BigInt(String(deadline)) > BigInt(Math.floor(signingNow() / 1000) + MOST_SECONDS);

/** For what the owner of a deposit wallet signs. */
export const reviewBatch = <Data extends TypedData>({ subject, wallet, compare }: ReviewedCalls) =>
  new Review<Data>(subject, async ({ domain, types: { EIP712Domain, ...types }, primaryType, message }) => {
    const own = wallet || String(message.wallet);
    const outermost = outermostType(types);
    const struct = describeStruct(types, outermost);
    const differences = [
      ...compareDomain(
        { domain, types: { EIP712Domain } },
        {
          name: POLYMARKET_DEPOSIT_WALLET_DOMAIN_NAME,
          version: POLYMARKET_DEPOSIT_WALLET_DOMAIN_VERSION,
          chainId: POLYMARKET_CHAIN_ID,
          verifyingContract: own,
        },
      ),
      // Some keys sign what they are told is the outermost type, others find it themselves.
      primaryType && primaryType !== outermost && `a ${primaryType}`,
      struct !== BATCH && `a ${struct}`,
      !sameEvmAddress(String(message.wallet), own) && `wallet ${message.wallet} instead of ${own}`,
      isTooLate(message.deadline) && `deadline ${message.deadline}`,
    ].filter((difference) => typeof difference === 'string');
    return differences.length > 0 ? differences : compare(readList(message.calls).map(readCall));
  });

function readCall(call: unknown): VenueWalletCall {
  const { target, value, data } = call as UnknownRecord;
  return { to: String(target), value: String(BigInt(value as string)), data: String(data).toLowerCase() };
}

const CREATION = 'CreateProxy(address paymentToken,uint256 payment,address paymentReceiver)';

/** For the order to make a wallet on the venue, which costs nothing. */
export const reviewWalletCreation = new Review<TypedDataToSign>('venue wallet', (data) => {
  const struct = describeStruct(data.types, data.primaryType);
  return [
    struct !== CREATION && `a ${struct}`,
    BigInt(String(data.message.payment)) !== 0n && `payment of ${data.message.payment}`,
  ];
});
