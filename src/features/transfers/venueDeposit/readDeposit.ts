import { chainIdMap } from '@/features/deposit/entry/depositDestinations';
import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import { t } from '@/ui/language';
import { formatAmount } from '../baseUnitAmount';
import type { RelayQuoteRequest } from '../relay/relayRecords';
import { buildDepositRequest, type DepositToken, isPolymarketCash } from './depositSource';

/** Whose deposit it is. */
export interface Depositor {
  /** The person's own address on a chain, by its key; empty where they have none. */
  getWalletAddress: (chain: string) => string;
  polymarketProxyAddress?: string | null;
  polymarketWalletType?: string | null;
}

export interface Deposit {
  token: DepositToken;
  request: RelayQuoteRequest;
}

/** `reason` is for reports, `message` for the person. */
interface DepositRefusal {
  reason: string;
  message: string;
}

/** What somebody wants to pay in, or why they can't. */
export function readDeposit(
  token: DepositToken | undefined,
  typed: string,
  { platform, recipient }: { platform: PredictionPlatform; recipient: string },
  { getWalletAddress, polymarketProxyAddress, polymarketWalletType: walletType }: Depositor,
): Deposit | DepositRefusal {
  if (!token) {
    return { reason: 'missing_token', message: t('venueDeposit.noToken', 'Select a token') };
  }
  if (chainIdMap[token.chainID] === undefined) {
    return {
      reason: 'unsupported_chain',
      message: t('venueDeposit.noChain', 'Unsupported chain for bridging'),
    };
  }
  // Cash leaves the account on the venue, never the wallet that stands in for a missing one.
  const wallet = isPolymarketCash(token) ? polymarketProxyAddress : getWalletAddress(token.chainID);
  if (!wallet) {
    return {
      reason: 'missing_wallet_address',
      message: t('venueDeposit.noWallet', 'Missing wallet address'),
    };
  }
  const amount = formatAmount(typed, token.decimals);
  if (!amount || amount === '0') {
    return { reason: 'invalid_amount', message: t('venueDeposit.noAmount', 'Enter a valid amount') };
  }
  if (!recipient) {
    return {
      reason: 'missing_recipient',
      message: t('venueDeposit.noAccount', 'Your trading account is not ready yet'),
    };
  }
  return { token, request: buildDepositRequest({ token, amount, wallet, walletType, platform, recipient }) };
}

export const isDepositRefusal = (deposit: Deposit | DepositRefusal): deposit is DepositRefusal =>
  'reason' in deposit;
