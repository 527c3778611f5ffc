/*
 * Turns a deposit record into the short texts that people read about it. `receiptStrip` joins the
 * others: the title, which gets its figure from `receiptAmount`, the date and the network, under
 * one of three tones. `statusLabel` and `statusBannerDescription` serve the address on screen and
 * share the check for passive providers; the banner borrows `receiptOutcome` for a completed
 * deposit. Nothing is stored here, but the date depends on the current year and the texts on the
 * language.
 */
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { formatDateAs } from '@/platform/formats';
import { t } from '@/ui/language';
import { receiptTime } from './depositReceipts';

/** What the app says about deposits: first of a receipt, then of the address on screen. */

/** By decimal chain id. Two ids name Solana. */
const CHAIN_NAMES: Readonly<Record<string, string>> = {
  1: 'Ethereum',
  10: 'Optimism',
  56: 'BNB Chain',
  137: 'Polygon',
  143: 'Monad',
  999: 'HyperEVM',
  4663: 'Robinhood',
  8453: 'Base',
  42161: 'Arbitrum',
  57073: 'Ink',
  8253038: 'Bitcoin',
  728126428: 'Tron',
  792703809: 'Solana',
  1151111081099710: 'Solana',
};

/**
 * `receiptAmount` spells out the same limit in `<0.000001`, so the two must change together.
 */
const MOST_DECIMALS = 6;

/** A token amount, short but never so rounded that it reads as nothing. Null when the text is not a plain decimal. */
export function receiptAmount(text: string | undefined): string | null {
  // A sign, an exponent, `1.` or `.5` doesn't match; the empty list then leaves `whole` undefined.
  // Working on the digits as text avoids the loss of precision that a number would bring.
  const [, whole, fraction = ''] = /^(\d+)(?:\.(\d+))?$/.exec(text ?? '') ?? [];
  if (whole === undefined) return null;
  // From 1 upwards two decimals are enough; below that they could hide the whole amount.
  const kept = BigInt(whole) > 0n ? 2 : MOST_DECIMALS;
  // The first dropped digit alone decides, half going up: `1.005` becomes 1.01, where `toFixed(2)`
  // on the number gives 1.00. A missing digit counts as 0.
  const roundsUp = (fraction[kept] ?? '0') >= '5';
  // The amount as a whole number of its smallest kept unit, so that a carry needs no care: 9.995
  // is 999 + 1 = 1000, which reads 10.
  const scaled = BigInt(whole + fraction.slice(0, kept).padEnd(kept, '0')) + (roundsUp ? 1n : 0n);
  // Reached with six decimals only, since a whole part of 1 already scales to 100. A true zero
  // such as `0.000` has no other digit and goes on to read `0`.
  if (scaled === 0n && /[1-9]/.test(fraction)) return '<0.000001';
  // Padding leaves at least one digit before the point: 0.05 scales to 50000, becomes `0050000`
  // and splits into `0` and `050000`.
  const digits = String(scaled).padStart(kept + 1, '0');
  const decimals = digits.slice(-kept).replace(/0+$/, '');
  // Puts a comma wherever a multiple of three digits follows; `\B` keeps one from appearing at the
  // very front, so 123456 is `123,456`.
  const grouped = digits.slice(0, -kept).replace(/\B(?=(\d{3})+$)/g, ',');
  return decimals ? `${grouped}.${decimals}` : grouped;
}

/**
 * The table goes before the record's own name, so a listed chain reads the same whatever name came
 * with it.
 */
export function receiptNetwork({ originChainId, originNetworkName }: DepositIntent): string {
  const chainId = originChainId.replace(/^eip155:/, '');
  // `hasOwn` keeps an id such as `constructor` from finding something that every object inherits.
  const known = Object.hasOwn(CHAIN_NAMES, chainId) ? CHAIN_NAMES[chainId] : undefined;
  if (known) return known;
  // A made-up name tells nobody anything.
  if (/^Chain\s+\d+$/.test(originNetworkName)) return t('deposit.receipt.anyNetwork', 'Crypto transfer');
  return originNetworkName;
}

export function receiptTitle({ assetSymbol, originDecimals, ...deposit }: DepositIntent): string {
  if (!assetSymbol || assetSymbol === 'Token') return t('deposit.receipt.anyAsset', 'Crypto deposit');
  // The raw amount is converted just when `amountFormatted` is undefined; an empty string stays as
  // it is, and the title is then the symbol alone.
  const { amount: raw, amountFormatted = raw && formatRawAmount(raw, originDecimals) } = deposit;
  const amount = receiptAmount(amountFormatted);
  return amount === null ? assetSymbol : `${amount} ${assetSymbol}`;
}

/** When the deposit was made, in the person's own time; empty when that is not known. */
export function receiptDate(record: DepositIntent): string {
  const date = new Date(receiptTime(record));
  // An unreadable time gives an invalid date. Callers rely on the empty text to leave the date
  // out.
  if (Number.isNaN(date.getTime())) return '';
  return formatDateAs(date, {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    ...(date.getFullYear() !== new Date().getFullYear() && { year: 'numeric' }),
  });
}

export function receiptOutcome({
  status,
  destination,
}: Pick<DepositIntent, 'status' | 'destination'>): string {
  // Every destination other than `polymarket` is spoken of as the wallet.
  const isCash = destination === 'polymarket';
  switch (status) {
    case 'completed':
      return isCash
        ? t('deposit.receipt.addedToCash', 'Added to Cash')
        : t('deposit.receipt.addedToWallet', 'Added to your wallet');
    case 'failed':
      return t('deposit.receipt.attention', 'Needs attention');
    case 'detected':
    case 'confirmed_origin':
      return t('deposit.receipt.received', 'Deposit received · processing');
    case 'waiting':
      return t('deposit.receipt.waiting', 'Waiting for your transfer');
    // Takes `processing` and any status not named above, so a new one reads as money on its way
    // until it gets a case.
    default:
      return isCash
        ? t('deposit.receipt.onItsWayToCash', 'On its way to Cash')
        : t('deposit.receipt.onItsWayToWallet', 'On its way to your wallet');
  }
}

interface ReceiptStrip {
  /**
   * `completed` is success, `failed` is attention, and every other status is processing.
   */
  status: 'success' | 'attention' | 'processing';
  title: string;
  description: string;
}

/** The receipt in one line, as `StatusStrip` shows it. `balance` names where the deposit goes. `isHidden` with the balances. */
export function receiptStrip(
  record: DepositIntent,
  balance = t('deposit.receipt.yourWallet', 'your wallet'),
  isHidden = false,
): ReceiptStrip {
  // Hiding covers the figure and leaves the asset readable: `•••• USDC`.
  const deposit = isHidden ? `${HIDDEN} ${record.assetSymbol}` : receiptTitle(record);
  const network = receiptNetwork(record);
  // Without a date the filter leaves the network alone, with no separator before it.
  const description = [receiptDate(record), network].filter(Boolean).join(' · ');
  const to = { deposit, network, balance };
  if (record.status === 'completed') {
    const title = t('deposit.strip.added', '{{deposit}} added to {{balance}}', to);
    return { status: 'success', title, description };
  }
  if (record.status === 'failed') {
    const title = t('deposit.strip.attention', '{{deposit}} needs attention', to);
    return { status: 'attention', title, description };
  }
  // While the deposit is under way the description gives the network and the balance it goes to,
  // and no date.
  return {
    status: 'processing',
    title: t('deposit.strip.onItsWay', '{{deposit}} on the way', to),
    description: t('deposit.strip.adding', '{{network}} · adding to {{balance}}', to),
  };
}

/** They pay straight into the person's account: nobody sees the money on its way. */
const PASSIVE_PROVIDERS = ['native-wallet', 'polymarket-direct', 'hyperliquid-bridge2'];

/**
 * A provider that isn't given counts as one that watches, so its label asks to wait for the
 * deposit.
 */
export const isPassiveStatusProvider = (provider?: string): boolean =>
  provider !== undefined && PASSIVE_PROVIDERS.includes(provider);

/**
 * Takes any string: `waiting` and statuses unknown here share the default, where the provider
 * decides between a ready address and a wait.
 */
export function statusLabel(status: string, provider?: string): string {
  switch (status) {
    case 'detected':
      return t('deposit.status.detected', 'Deposit detected');
    case 'confirmed_origin':
      return t('deposit.status.confirmed', 'Origin confirmed');
    case 'processing':
      return t('deposit.status.processing', 'Processing');
    case 'submitted_destination':
      return t('deposit.status.submitted', 'Submitted');
    case 'completed':
      return t('deposit.status.completed', 'Arrived');
    case 'failed':
      return t('deposit.status.failed', 'Failed');
    default:
      return isPassiveStatusProvider(provider)
        ? t('deposit.status.ready', 'Address ready')
        : t('deposit.status.waiting', 'Waiting for deposit');
  }
}

export function statusBannerDescription({
  status,
  provider,
  destination,
}: Pick<DepositIntent, 'status' | 'provider' | 'destination'>): string {
  if (status === 'completed') return receiptOutcome({ status, destination });
  if (status === 'failed') {
    return t('deposit.banner.failed', 'Open the deposit below for its reference and support.');
  }
  // The advice about refreshing applies until something is detected; after that, passive providers
  // get the general sentence too.
  if (status === 'waiting' && isPassiveStatusProvider(provider)) {
    return t(
      'deposit.banner.passive',
      'Use this address on the selected network. Balances update after your wallet refreshes.',
    );
  }
  return t('deposit.banner.watched', 'This updates automatically once the provider sees the deposit.');
}

/** One toast for each deposit, whoever shows it. */
export const getFundingDepositGlobalToastId = (intentId: string): string =>
  `funding-deposit-global:${intentId}`;
