/*
 * Turns a network's provider, limits and name into short texts, and sorts networks into labelled
 * groups by address family. The limit texts share small helpers that give undefined for a missing
 * part; joining drops such parts, and an empty result leads to a fallback text. Translations are
 * looked up inside functions, at the time a text is needed.
 */
import { groupDigits } from '@/core/figures';
import { t } from '@/ui/language';
import type { DepositAddressFamily, DepositNetwork } from './depositOptions';

/** How the network picker describes the ways to send an asset. */

const PROVIDERS: Readonly<Record<string, () => string>> = {
  'native-wallet': () => t('deposit.network.provider.wallet', 'Native Wallet'),
  'relay-deposit-address': () => t('deposit.network.provider.address', 'Deposit Address'),
  'polymarket-bridge': () => 'Polymarket Bridge',
  'polymarket-direct': () => 'Polymarket Direct',
};

export function providerLabel(provider = ''): string {
  // Fallback for an unlisted provider: "hyperliquid-bridge2" becomes "Hyperliquid Bridge2", and an
  // empty name stays empty.
  const words = provider.split('-').map((word) => word.charAt(0).toUpperCase() + word.slice(1));
  return (Object.hasOwn(PROVIDERS, provider) && PROVIDERS[provider]?.()) || words.join(' ');
}

/** Digits stay as they came: a limit is not rounded. */
function limitText(value: string | undefined): string | undefined {
  // Missing and empty limits count as none, but "0" is a non-empty string and shows as "$0".
  if (!value) return undefined;
  return `$${groupDigits(value)}`;
}

function minimumText({ minAmountUsd }: DepositNetwork): string | undefined {
  const amount = limitText(minAmountUsd);
  return amount && t('deposit.network.min', 'Min {{amount}}', { amount });
}

/**
 * Gives an empty string when nothing is left, which callers rely on for their `||` fallback.
 */
const joined = (...texts: (string | undefined)[]) => texts.filter(Boolean).join(' · ');

function maximumText({ maxAmountUsd }: DepositNetwork): string | undefined {
  const amount = limitText(maxAmountUsd);
  return amount && t('deposit.network.max', 'Max {{amount}}', { amount });
}

export const formatNetworkLimitSummary = (network: DepositNetwork): string =>
  joined(minimumText(network), maximumText(network)) || t('deposit.network.noLimit', 'No published limit');

/** Beside the address itself, where nothing keeps anybody from sending less. */
export function formatAddressLimits(network: DepositNetwork): string {
  const amount = limitText(network.minAmountUsd);
  // Without a minimum there is nothing to warn about, so the usual summary serves, down to "No
  // published limit".
  if (!amount) return formatNetworkLimitSummary(network);
  const minimum = t('deposit.network.least', 'Less than {{amount}} may not be credited', { amount });
  return joined(minimum, maximumText(network));
}

/** The first that fits a network's name counts. */
const HINTS: readonly (readonly [name: RegExp, hint: () => string])[] = [
  [/bitcoin/i, () => t('deposit.network.hint.slow', 'Can take an hour')],
  [/ethereum/i, () => t('deposit.network.hint.costly', 'Higher network fees')],
  [/solana|base|polygon|arbitrum|optimism/i, () => t('deposit.network.hint.cheap', 'Low network fees')],
];

export function formatNetworkRouteSummary(network: DepositNetwork): string {
  // A name that fits no pattern ends the chain here with undefined, before any hint is called.
  const hint = HINTS.find(([name]) => name.test(network.name))?.[1]();
  // The maximum appears only when there is neither a minimum nor a hint: with just a maximum of
  // 1000.50, "Sonic" reads "Max $1,000.50".
  return joined(minimumText(network), hint) || formatNetworkLimitSummary(network);
}

interface NetworkGroup {
  family: DepositAddressFamily | 'other';
  label: string;
  networks: DepositNetwork[];
}

function familyLabel(family: NetworkGroup['family']): string {
  switch (family) {
    case 'evm':
      return t('deposit.network.family.evm', 'Ethereum and compatible networks');
    case 'svm':
      return 'Solana';
    case 'btc':
      return 'Bitcoin';
    case 'tron':
    case 'tvm':
      return 'Tron';
    // Takes "other" and any family without a case above.
    default:
      return t('deposit.network.family.other', 'Other networks');
  }
}

/** Networks that share a kind of address stand together, in the order in which they came. */
export function groupNetworksByAddress(networks: readonly DepositNetwork[]): NetworkGroup[] {
  // A Map keeps the order of first insertion, which gives the groups their order.
  const groups = new Map<NetworkGroup['family'], NetworkGroup>();
  for (const network of networks) {
    const family = network.addressFamily ?? 'other';
    const group = groups.get(family) ?? { family, label: familyLabel(family), networks: [] };
    group.networks.push(network);
    // Setting a key again does not move it, so a later network leaves its group in place.
    groups.set(family, group);
  }
  return [...groups.values()];
}
