import { findEvmService } from '@/features/transfers/evmService';
import type { SentRelayTransfer } from '@/features/transfers/relay/relayOutcome';
import { whyNeverPaid as whyUnpaid } from '@/features/transfers/relay/whyNeverPaid';
import { SOURCE_CHAIN_ID } from '@/features/transfers/withdraw/withdrawDestinations';
import { type PendingSendOperation, readFingerprint } from './pendingSendRecord';

/** True when the chain has no trace of a transaction that the wallet has signed. The next one then takes its number. */
export async function giveUpTransaction({
  fingerprint,
  txHash,
  nonce,
}: PendingSendOperation): Promise<boolean> {
  const { chain = '', sender = '' } = readFingerprint(fingerprint) ?? {};
  if (!txHash || nonce === undefined) return false;
  return (await findEvmService(chain)?.giveUp({ hash: txHash, from: sender, nonce })) === true;
}

/** Why the payment of a cash send was never made and can't be any more, if that is so. Needs Relay's latest status. */
export const whySendNeverPaid = (
  payment: SentRelayTransfer & { status?: string },
): Promise<string | undefined> => whyUnpaid({ ...payment, originChainId: SOURCE_CHAIN_ID });
