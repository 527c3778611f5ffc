import type { AuthContextValue } from '@/core/auth/AuthProvider';
import { APP_CHAIN } from '@/core/sdk/chains';
import type { ConvertibleAsset } from './convertibleAssets';

/** Each is empty until it is known. */
export interface ConvertAccounts {
  /** The wallet that pays. */
  userAddress: string;
  /** The account that holds the person's cash. */
  recipient: string;
}

export function findConvertAccounts(
  { user, walletInfo }: Pick<AuthContextValue, 'user' | 'walletInfo'>,
  { chainID }: Pick<ConvertibleAsset, 'chainID'>,
): ConvertAccounts {
  const wallet = chainID === APP_CHAIN.SOLANA ? walletInfo?.solanaAddress : walletInfo?.bnbAddress;
  return { userAddress: wallet ?? '', recipient: user?.polymarketProxyAddress ?? '' };
}
