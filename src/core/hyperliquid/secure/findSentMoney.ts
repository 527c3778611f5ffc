import * as v from 'valibot';
import { Figure, maybe, validItems } from '@/core/schemas';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { loadInfoClient } from '../loadClients';

/** By so much the exchange's clock may be behind whoever made the nonce, which is a time. */
const CLOCK_SKEW_MS = 60_000;

const Ledger = validItems(
  v.object({
    delta: v.object({
      nonce: maybe(v.number()),
      usdc: Figure,
      amount: Figure,
      destination: maybe(v.string()),
    }),
  }),
);

interface SentMoney {
  user: string;
  nonce: number;
  /** In dollars. Without it, only what is listed with its nonce is found. */
  amount?: unknown;
}

/** Looks for money that was sent from an account on the exchange, for `findRefused`. */
export async function findSentMoney({ user, nonce, amount }: SentMoney): Promise<true | undefined> {
  const info = await loadInfoClient();
  const startTime = Math.max(nonce - CLOCK_SKEW_MS, 0);
  const ledger = v.parse(Ledger, await info.userNonFundingLedgerUpdates({ user, startTime }));
  if (ledger.some(({ delta }) => delta.nonce === nonce)) return true;
  // Some kinds are listed without their nonce. What came in, or moved between spot and perps, has left for nobody.
  const mayBeThere = ledger.some(
    ({ delta: { nonce: given, destination, ...delta } }) =>
      given === undefined &&
      destination !== undefined &&
      !sameEvmAddress(destination, user) &&
      (delta.usdc ?? delta.amount) === Number(amount),
  );
  if (mayBeThere) throw new Error('The exchange does not tell one payment from another');
  return undefined;
}
