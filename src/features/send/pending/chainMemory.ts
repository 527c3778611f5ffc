import { mayBeForgotten } from '@/core/chains/mayBeForgotten';
import { findEvmService } from '@/features/transfers/evmService';
import type { SentRelayTransfer } from '@/features/transfers/relay/relayOutcome';
import { whyNeverPaid as whyUnpaid } from '@/features/transfers/relay/whyNeverPaid';
import { SOURCE_CHAIN_ID } from '@/features/transfers/withdraw/withdrawDestinations';
import { type PendingSendOperation, readFingerprint } from './pendingSendRecord';

/**
 * True when the chain has no trace of a transaction that the wallet has signed. The next one then takes its number. Undefined
 * when the chain no longer tells what became of a transaction.
 */
export async function giveUpTransaction({
  fingerprint,
  txHash,
  nonce,
  sponsorshipIntentId,
  createdAt,
}: PendingSendOperation): Promise<boolean | undefined> {
  const { chain = '', sender = '' } = readFingerprint(fingerprint) ?? {};
  const service = findEvmService(chain);
  if (!service || !txHash) return false;
  if (nonce !== undefined && !sponsorshipIntentId) {
    return service.giveUp({ hash: txHash, from: sender, nonce, signedAt: createdAt });
  }
  // The sponsor numbers its transactions itself, and may send this one again.
  const isForgotten =
    mayBeForgotten(createdAt) && (await service.getProvider().findTransaction(txHash)) === 'not there';
  return isForgotten ? undefined : false;
}

/** Why the payment of a cash send was never made and can't be any more, if that is so. Needs Relay's latest status. */
export const whySendNeverPaid = (
  payment: SentRelayTransfer & { status?: string },
): Promise<string | undefined> => whyUnpaid({ ...payment, originChainId: SOURCE_CHAIN_ID });
