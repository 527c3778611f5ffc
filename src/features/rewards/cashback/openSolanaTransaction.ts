import { getExplorerTxUrl } from '@/core/assets/manifest/explorerUrls';
import { APP_CHAIN } from '@/core/sdk/chains';
import { openLink } from '@/platform/links';

const SIGNATURE = /^[1-9A-HJ-NP-Za-km-z]{40,100}$/;

/** Shows a transaction in the block explorer. What can't be one opens nothing. */
export async function openSolanaTransaction(hash: string): Promise<void> {
  if (SIGNATURE.test(hash)) await openLink(getExplorerTxUrl(hash, APP_CHAIN.SOLANA));
}
