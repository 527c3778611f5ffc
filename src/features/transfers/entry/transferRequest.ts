import { useLocalSearchParams } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import type { UserProfile } from '@/core/auth/authStore';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { isSameAddress } from '@/features/deposit/data/depositChecks';
import {
  type FundingTransferRequest,
  resolveFundingTransferRequest,
} from '@/features/deposit/entry/fundingTransferParams';

type Wallets = Pick<
  UserProfile,
  'bnbWallet' | 'solWallet' | 'polymarketProxyAddress' | 'polymarketLegacySafeAddress'
>;
type Account = Pick<LinkedPredictionAccount, 'accountAddress' | 'funderAddress'>;

/**
 * Any link can open this route, so the addresses in it count only when they are the person's own. Otherwise it could
 * send their money to a stranger under a name that they trust.
 */
export function refuseStrangers(
  request: FundingTransferRequest,
  user: Wallets | null,
  linkedAccounts: readonly Account[],
): FundingTransferRequest {
  if (!user) return { kind: 'unsupported' };
  const own = [
    user.bnbWallet,
    user.solWallet,
    user.polymarketProxyAddress,
    user.polymarketLegacySafeAddress,
    ...linkedAccounts.flatMap(({ accountAddress, funderAddress }) => [accountAddress, funderAddress]),
  ];
  return namesOnly(own, request, user) ? request : { kind: 'unsupported' };
}

type Addresses = readonly (string | null | undefined)[];

function namesOnly(own: Addresses, request: FundingTransferRequest, user: Wallets): boolean {
  const isAmong = (known: Addresses, address: string | undefined) =>
    !address || known.some((one) => one && isSameAddress(one, address));
  if (request.kind === 'prediction-deposit') {
    // The exchange obeys only a wallet that signs: in any other account there the money would be stuck.
    return isAmong(request.platform === 'hyperliquid' ? [user.bnbWallet] : own, request.recipientOverride);
  }
  if (request.kind !== 'prediction-withdraw') return true;
  // An old Safe is emptied into the wallet that they trade from, and nowhere else.
  const targets = request.mode === 'moveToDeposit' ? [user.polymarketProxyAddress] : own;
  return isAmong(own, request.sourceProxyAddress) && isAmong(targets, request.targetProxyAddress);
}

/** What the address of the screen asks for; undefined until it is known who is there. */
export function useTransferRequest(): FundingTransferRequest | undefined {
  const params = useLocalSearchParams();
  const { user, isAuthLoading } = useAuth();
  const { accounts } = useLinkedAccounts();
  return isAuthLoading ? undefined : refuseStrangers(resolveFundingTransferRequest(params), user, accounts);
}

type WithdrawRequest = Extract<FundingTransferRequest, { kind: 'prediction-withdraw' }>;

/** A plain withdrawal begins with the choice between a bank and a wallet; one that names more goes where it says. */
export function shouldPresentUnifiedWithdrawEntry(request: WithdrawRequest): boolean {
  const { platform, mode, destinationChainId, sourceProxyAddress, targetProxyAddress } = request;
  return (
    platform !== 'hyperliquid' &&
    mode === 'withdraw' &&
    destinationChainId === undefined &&
    !sourceProxyAddress &&
    !targetProxyAddress
  );
}
