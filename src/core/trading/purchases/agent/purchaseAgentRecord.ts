import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { secrets } from '@/platform/secrets';

const Stored = v.object({
  encryptedPrivateKey: v.string(),
  iv: v.string(),
  agentAddress: v.string(),
  walletType: v.picklist(['mpc', 'eoa']),
  createdAt: v.number(),
});

/** The key of an agent that a purchase has had approved, until it becomes the person's regular one. */
export type PurchaseAgentRecord = v.InferOutput<typeof Stored>;

const itemOf = (owner: string) => `hl-purchase-agent-${owner.toLowerCase()}`;

/** Null without a record, and for a damaged one: the next purchase then approves a new agent. */
export async function readPurchaseAgent(owner: string): Promise<PurchaseAgentRecord | null> {
  const record = v.safeParse(Stored, parseJson((await secrets.get(itemOf(owner))) ?? ''));
  return record.success ? record.output : null;
}

export const storePurchaseAgent = (owner: string, record: PurchaseAgentRecord): Promise<void> =>
  secrets.set(itemOf(owner), JSON.stringify(record));

export async function removePurchaseAgent(owner: string | null): Promise<void> {
  if (owner) await secrets.remove(itemOf(owner));
}
