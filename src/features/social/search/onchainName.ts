import type { OnchainTraderResult } from '../people/searchRecords';
import { shortWallet } from '../posts/postModel';

export const getOnchainName = ({
  name,
  pseudonym,
  walletAddress,
}: Pick<OnchainTraderResult, 'name' | 'pseudonym' | 'walletAddress'>): string =>
  name || pseudonym || shortWallet(walletAddress);
