import { useAuthStore } from '@/core/auth/authStore';
import { lookUpShares } from '@/core/positions/sharesOnChain';
import { serverNow } from '@/core/serverClock';
import { MANAGED_ACCOUNT_ID, useLinkedPredictionAccountStore } from '../../linked/linkedAccountStore';
import type { SentOrder } from './openOrders';

type Holding = Pick<SentOrder, 'accountId' | 'platform' | 'tokenId'>;

function findWallet(accountId: string): string | null | undefined {
  if (accountId === MANAGED_ACCOUNT_ID) return useAuthStore.getState().user?.polymarketProxyAddress;
  const { accounts } = useLinkedPredictionAccountStore.getState();
  const account = accounts.find((one) => one.accountId === accountId);
  return account?.funderAddress || account?.accountAddress;
}

/** How many shares of the outcome the account has on the chain by now. Undefined while nobody can tell. */
async function countShares({ accountId, platform, tokenId }: Holding): Promise<number | undefined> {
  const wallet = platform === 'polymarket' && findWallet(accountId);
  return wallet ? lookUpShares(wallet, tokenId, serverNow()).catch(() => undefined) : undefined;
}

/** What the chain counts exactly, but for the noise of binary fractions. */
const DUST = 1e-6;

/**
 * The shares that an account has before an order, as far as they will tell whether it has traded: those that are still
 * to arrive would hide what was sold.
 */
export async function countSharesBefore(
  order: Holding & Pick<SentOrder, 'side' | 'size'>,
): Promise<number | undefined> {
  const shares = await countShares(order);
  const areAllThere = order.side === 0 || (shares ?? 0) + DUST >= order.size;
  return areAllThere ? shares : undefined;
}

/**
 * Whether the account has other shares than before an order that nobody finds. A backend that lists open orders only has forgotten
 * one that was filled. Undefined while nobody can tell.
 */
export async function haveSharesMoved(order: SentOrder): Promise<boolean | undefined> {
  if (order.sharesBefore === undefined) return undefined;
  const shares = await countShares(order);
  return shares === undefined ? undefined : Math.abs(shares - order.sharesBefore) > DUST;
}
