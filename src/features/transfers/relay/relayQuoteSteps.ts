import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { BRIDGE_TERMINAL_STATUSES } from '../bridge/awaitBridgeStatus';
import type { RelayQuote } from './relayRecords';

type QuoteSteps = Pick<RelayQuote, 'steps'>;

/** Whether a transfer over the bridge is still on its way. Relay's words for that are free text. */
export const isNonterminalRelayBridgeStatus = (status: string | null | undefined): boolean =>
  Boolean(status) && !BRIDGE_TERMINAL_STATUSES.includes(status ?? '');

/** Deposit wallets on Polymarket make no free calls: they pay into an address that the quote names. */
export const shouldUseRelayDepositAddressQuote = (
  platform: string | null | undefined,
  walletType: string | null | undefined,
): boolean => platform === 'polymarket' && walletType === 'deposit';

export const getRelayDepositAddress = ({ steps }: QuoteSteps): string | undefined =>
  steps.find(({ depositAddress }) => depositAddress)?.depositAddress;

export const getRelayRequestId = ({ steps }: QuoteSteps): string | undefined =>
  steps.find(({ requestId }) => requestId)?.requestId;

/** What the wallet has to do, in order. */
export const listRelayItems = ({ steps }: QuoteSteps): RelayStepItem[] =>
  steps.flatMap((step) => step.items).filter(({ data }) => data);
