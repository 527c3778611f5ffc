import { Review } from '@/core/wallet/signing/review';
import type { SolanaAmount, SolanaTransfer } from './compareMessages';

/** What a Solana wallet signs: the serialized message of a transaction. */
export type SolanaReview = Review<Uint8Array>;

/** The Solana library is large, and loaded only when something is signed. */
const load = async (bytes: Uint8Array) => {
  const [{ readSolanaMessage }, compare] = await Promise.all([
    import('./readMessage'),
    import('./compareMessages'),
  ]);
  return { message: readSolanaMessage(bytes), ...compare };
};

/** One transfer of so much to this recipient. */
export const onlySolanaTransfer = (transfer: SolanaTransfer): SolanaReview =>
  new Review('Solana transfer', async (bytes) => {
    const { message, compareTransfer } = await load(bytes);
    return compareTransfer(message, transfer);
  });

/** Anything that costs the wallet no more than so much. Where the money goes is the payment's own business. */
export const onlySolanaPayment = (payment: SolanaAmount): SolanaReview =>
  new Review('Solana payment', async (bytes) => {
    const { message, comparePayment } = await load(bytes);
    const { differences, runs } = comparePayment(message.instructions, payment);
    if (runs === 0 || differences.some(Boolean)) return differences;
    const { tryPayment } = await import('./tryPayment');
    return tryPayment(bytes, payment);
  });

/** Token accounts are closed, and their coins go back to the wallet. */
export const onlyAccountClosing = (wallet: string): SolanaReview =>
  new Review('account closing', async (bytes) => {
    const { message, compareClosing } = await load(bytes);
    return compareClosing(message, wallet);
  });
