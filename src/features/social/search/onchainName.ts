import { shortWallet } from '@/core/social/names';
import type { OnchainTraderResult } from '@/core/social/records/searchRecords';

export const getOnchainName = ({
  name,
  pseudonym,
  walletAddress,
}: Pick<OnchainTraderResult, 'name' | 'pseudonym' | 'walletAddress'>): string =>
  name || pseudonym || shortWallet(walletAddress);
