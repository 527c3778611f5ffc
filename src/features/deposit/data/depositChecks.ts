import { base58 } from '@scure/base';
import { messageOf } from '@/core/errorMessage';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { t } from '@/ui/language';
import type { DepositAddressFamily, DepositNetwork, DepositOption } from './depositOptions';

// Money sent to a wrong address is gone. Nothing that fails here may ever stand on a screen as a receiving address.

/** Stands for the missing contract of a chain's own coin. */
const ZERO_ADDRESS = `0x${'0'.repeat(40)}`;

/** Letter case carries no meaning in hex addresses; in all others it does. A missing address equals an empty one. */
export function isSameAddress(a: string | undefined, b: string | undefined): boolean {
  const spell = (address = '') => (/^0x/i.test(address) ? address.toLowerCase() : address);
  return spell(a) === spell(b);
}

function decodeBase58(text: string): Uint8Array | undefined {
  try {
    return base58.decode(text);
  } catch {
    return undefined;
  }
}

const isTronAddress = (address: string): boolean => {
  const bytes = decodeBase58(address);
  return bytes?.length === 25 && bytes[0] === 0x41;
};

const FORMATS: Readonly<Record<DepositAddressFamily, (address: string) => boolean>> = {
  evm: (address) => /^0x[\da-fA-F]{40}$/.test(address) && address !== ZERO_ADDRESS,
  svm: (address) => decodeBase58(address)?.length === 32,
  tron: isTronAddress,
  tvm: isTronAddress,
  btc: (address) => /^bc1[02-9ac-hj-np-z]{11,87}$|^[13][1-9A-HJ-NP-Za-km-z]{25,34}$/.test(address),
};

/** Whether the address has the form that its kind of chain uses. */
export function isReceivingAddress(address: unknown, family: DepositAddressFamily | undefined): boolean {
  return (
    typeof address === 'string' &&
    address === address.trim() &&
    family !== undefined &&
    Object.hasOwn(FORMATS, family) &&
    FORMATS[family](address)
  );
}

interface ChosenDeposit {
  option: DepositOption;
  network: DepositNetwork;
  userId: string | number | undefined;
  /** The only account that may be credited, where the person's own is known. */
  account?: string | null;
}

/** The intent, if it is for exactly what was chosen. */
export function validateSelectedDeposit(
  intent: DepositIntent,
  { option, network, userId, account }: ChosenDeposit,
): DepositIntent {
  const { tokenContract } = network;
  const isAsChosen =
    Boolean(userId) &&
    intent.userId === String(userId) &&
    intent.destination === option.destination &&
    intent.assetKind === option.kind &&
    intent.assetSymbol === option.symbol &&
    intent.originChainId === network.chainId &&
    intent.provider === network.provider &&
    intent.originAddressFamily === network.addressFamily &&
    intent.originDecimals === network.decimals &&
    isSameAddress(intent.originCurrency, tokenContract || ZERO_ADDRESS) &&
    (!tokenContract || isSameAddress(intent.originTokenContract, tokenContract)) &&
    isReceivingAddress(intent.depositAddress, network.addressFamily) &&
    (!account || isSameAddress(intent.destinationAddress, account));
  if (isAsChosen) return intent;
  throw new Error(notAsChosen());
}

const notAsChosen = () =>
  t(
    'deposit.check.selection',
    'This receiving address could not be verified for your selected asset and network. Please try again.',
  );

/**
 * Why an address that is said to be the person's own wallet must not be shown, or null when it may. The app knows their
 * wallets itself; it has none on chains of other kinds.
 */
export function ownWalletError(
  { destination, provider, originAddressFamily: family, depositAddress }: DepositIntent,
  wallets: { evm: string | null | undefined; svm: string | null | undefined },
): string | null {
  const isOwnWallet = destination === 'crypto' && provider === 'native-wallet';
  if (!isOwnWallet || (family !== 'evm' && family !== 'svm')) return null;
  return isSameAddress(depositAddress, wallets[family] ?? undefined) ? null : notAsChosen();
}

const FIXED_FIELDS = [
  'id',
  'userId',
  'destination',
  'assetKind',
  'assetSymbol',
  'originChainId',
  'originAddressFamily',
  'originDecimals',
  'provider',
  'routeId',
] as const;
const FIXED_ADDRESSES = [
  'originCurrency',
  'originTokenContract',
  'depositAddress',
  'destinationAddress',
] as const;
/** They may still be filled in, but not change afterwards. */
const FIXED_ONCE_KNOWN = ['amount', 'amountFormatted'] as const;

/** The intent as read now, if it still describes the deposit that the person was shown. */
export function validateDepositUpdate(shown: DepositIntent, next: DepositIntent): DepositIntent {
  const isUnchanged =
    FIXED_FIELDS.every((field) => next[field] === shown[field]) &&
    FIXED_ADDRESSES.every((field) => isSameAddress(next[field], shown[field])) &&
    FIXED_ONCE_KNOWN.every((field) => shown[field] === undefined || next[field] === shown[field]);
  if (isUnchanged) return next;
  throw new Error(
    t(
      'deposit.check.changed',
      'The deposit details changed unexpectedly. Your original receiving address has been preserved.',
    ),
  );
}

/** Why the address of a new intent must not be shown, or null when it may. `amount` is what the person typed. */
export function manualDepositError(
  intent: DepositIntent,
  { amount, ...chosen }: ChosenDeposit & { amount?: string | null },
): string | null {
  try {
    validateSelectedDeposit(intent, chosen);
  } catch (error) {
    return messageOf(error) ?? t('deposit.check.address', 'The receiving address could not be verified.');
  }
  if (intent.purpose && intent.purpose !== 'onchain_transfer') {
    return t('deposit.check.route', 'The receiving route could not be verified.');
  }
  const asked = amount?.trim();
  if (asked && intent.amountFormatted !== asked) {
    return t('deposit.check.amount', 'The exact deposit amount could not be verified.');
  }
  return null;
}
