import { formatUsd } from '@/core/figures';
import type { ChainLogo } from '@/core/sdk/chainLogos';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { t } from '@/ui/language';
import { isReceivingAddress } from './depositChecks';
import { CHAIN_LOGOS_BY_ID, TOKEN_LOGO_URIS } from './depositLogos';
import type { DepositNetwork, DepositOption } from './depositOptions';
import type { LastDepositRoute } from './lastDepositRoute';

/** An asset, and one of the networks it can be sent over. */
export interface DepositRoute {
  option: DepositOption;
  network: DepositNetwork;
}

/** The same for an intent's fields and a network's. */
const EXACT_CHAIN_ID = '792703809';
const EXACT_PROVIDER = 'polymarket-bridge';
const EXACT_DECIMALS = 6;
export const SOLANA_USDC_MINT = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

const isUsdc = (symbol: string) => symbol.trim().toUpperCase() === 'USDC';

/** The one route into which a card or bank may pay. Nothing else ever takes its place. */
export function findExactPredictFiatRoute(options: readonly DepositOption[]): DepositRoute | null {
  const option = options.find(
    ({ destination, kind, symbol }) => destination === 'polymarket' && kind === 'cash' && isUsdc(symbol),
  );
  const network = option?.networks.find(
    ({ provider, chainId, addressFamily, decimals, tokenContract }) =>
      provider === EXACT_PROVIDER &&
      chainId === EXACT_CHAIN_ID &&
      addressFamily === 'svm' &&
      decimals === EXACT_DECIMALS &&
      tokenContract === SOLANA_USDC_MINT,
  );
  return option && network ? { option, network } : null;
}

/** Whether the intent can belong to that route. */
export function isExactPredictFiatIntentShape(intent: DepositIntent): boolean {
  return (
    intent.destination === 'polymarket' &&
    intent.assetKind === 'cash' &&
    isUsdc(intent.assetSymbol) &&
    intent.provider === EXACT_PROVIDER &&
    intent.originChainId === EXACT_CHAIN_ID &&
    intent.originAddressFamily === 'svm' &&
    intent.originDecimals === EXACT_DECIMALS &&
    intent.originTokenContract === SOLANA_USDC_MINT &&
    /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(intent.depositAddress.trim())
  );
}

/** Whether an intent that was just made for that route's network may be handed to a checkout. */
export function isExactPredictFiatIntent(intent: DepositIntent, network: DepositNetwork): boolean {
  return (
    isExactPredictFiatIntentShape(intent) &&
    (intent.purpose ?? 'fiat_checkout') === 'fiat_checkout' &&
    intent.originCurrency === SOLANA_USDC_MINT &&
    intent.originChainId === network.chainId &&
    intent.provider === network.provider &&
    isReceivingAddress(intent.depositAddress, 'svm')
  );
}

/** What the intent was made for, if that is still offered. */
export function findIntentOptionAndNetwork(
  options: readonly DepositOption[],
  intent: DepositIntent,
): DepositRoute | null {
  const isSameText = (a = '', b = '') => a.toLowerCase() === b.toLowerCase();
  const option = options.find(
    ({ destination, kind, symbol }) =>
      destination === intent.destination &&
      kind === intent.assetKind &&
      isSameText(symbol, intent.assetSymbol),
  );
  const network = option?.networks.find(
    ({ chainId, provider, addressFamily, tokenContract }) =>
      chainId === intent.originChainId &&
      provider === intent.provider &&
      addressFamily === intent.originAddressFamily &&
      isSameText(tokenContract, intent.originTokenContract),
  );
  return option && network ? { option, network } : null;
}

/** The first of each id. */
export const dedupeDepositOptions = (options: readonly DepositOption[]): DepositOption[] =>
  options.filter(({ id }, index) => options.findIndex((one) => one.id === id) === index);

/** What a card or bank purchase may fund: Cash. */
export const getAcquisitionDepositOptions = (options: readonly DepositOption[]): DepositOption[] =>
  options.filter(({ destination, kind }) => destination === 'polymarket' && kind === 'cash');

/** Limits change; everything else of a route stays as its address was made and checked for. */
export function withPresentLimits(route: DepositRoute, options: readonly DepositOption[]): DepositRoute {
  const { option, network } = route;
  const offered = options.find(({ id }) => id === option.id)?.networks.find(({ key }) => key === network.key);
  if (!offered) return route;
  const { minAmountUsd, maxAmountUsd } = offered;
  return { option, network: { ...network, minAmountUsd, maxAmountUsd } };
}

const needsNoAmount = ({ requiresAmount }: DepositNetwork) => !requiresAmount;
const isSolana = ({ addressFamily, name }: DepositNetwork) => addressFamily === 'svm' || /solana/i.test(name);

/** Where a person starts: where they were last, else with USDC on Solana, else with the first that needs no amount. */
export function pickDefaultDepositRoute(
  options: readonly DepositOption[],
  last?: LastDepositRoute | null,
): DepositRoute | null {
  const routeTo = (option?: DepositOption, network?: DepositNetwork) =>
    option && network ? { option, network } : null;
  const lastOption = last ? options.find(({ id }) => id === last.optionId) : undefined;
  const usdc = options.find(({ symbol }) => symbol.toUpperCase() === 'USDC');
  const easy = options.find(({ networks }) => networks.some(needsNoAmount));
  return (
    routeTo(
      lastOption,
      lastOption?.networks.find(({ key }) => key === last?.networkKey),
    ) ??
    routeTo(
      usdc,
      usdc?.networks.find((network) => needsNoAmount(network) && isSolana(network)),
    ) ??
    routeTo(easy, easy?.networks.find(needsNoAmount)) ??
    routeTo(options[0], options[0]?.networks[0])
  );
}

/** The network to send another asset over: the same chain as before, where it has that. */
export function pickNetworkForOption(
  { networks }: DepositOption,
  selected?: DepositNetwork | null,
): DepositNetwork | undefined {
  return (
    networks.find(({ chainId }) => chainId === selected?.chainId) ??
    networks.find((network) => needsNoAmount(network) && isSolana(network)) ??
    networks.find(needsNoAmount) ??
    networks[0]
  );
}

export const getTokenLogoUri = (symbol: string): string | undefined =>
  TOKEN_LOGO_URIS.get(symbol.trim().toUpperCase());

export const getChainLogoSource = ({ chainId }: Pick<DepositNetwork, 'chainId'>): ChainLogo | undefined =>
  CHAIN_LOGOS_BY_ID.get(chainId.replace(/^eip155:/, ''));

/** Why a balance takes no deposits at the moment. */
export type DepositUnavailableReason = 'region' | 'setup' | 'no-options';

export const canOpenDepositAccount = (account: { unavailableReason?: DepositUnavailableReason }): boolean =>
  account.unavailableReason === undefined;

export function getDepositUnavailableMessage(reason: DepositUnavailableReason): string {
  if (reason === 'region') return t('deposit.unavailable.region', 'Not available where you are');
  if (reason === 'setup') return t('deposit.unavailable.setup', 'Set up trading first');
  return t('deposit.unavailable.options', 'Nothing can be added right now');
}

export const formatSourceBalanceUsd = (amount: number): string => formatUsd(amount);

export const assetListKeyExtractor = (
  item: { type: 'section'; id: string } | { type: 'option'; option: Pick<DepositOption, 'id'> },
): string => (item.type === 'section' ? `section:${item.id}` : `option:${item.option.id}`);
