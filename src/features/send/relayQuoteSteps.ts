import { BRIDGE_TERMINAL_STATUSES } from '@/features/transfers/bridge/awaitBridgeStatus';
import type { RelayQuote } from '@/features/transfers/relay/relayRecords';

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
