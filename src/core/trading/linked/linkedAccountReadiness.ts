import { t } from '@/core/markets/translate';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { createIdempotencyKey as createKey } from '../idempotency';
import type { LinkedApprovalPreparation, LinkedPredictionAccount } from './linkedAccountRecords';
import type { LinkedPredictionAccountsApi } from './linkedPredictionAccountsApi';
import { bytesOfHash, linkedPredictionAccountSigner } from './signer/linkedPredictionAccountSigner';
import type { SigningRequest } from './signer/signerKeys';

export type ReadinessSigner = Pick<typeof linkedPredictionAccountSigner, 'isAvailable' | 'signBatch'>;

interface LinkedReadinessRequest {
  userId: string;
  accounts: readonly LinkedPredictionAccount[];
  api: LinkedPredictionAccountsApi;
  /** Default: the keys on this device. */
  signer?: ReadinessSigner;
  /** The key of one account's approval. Default: a new one that begins with "linked-approval-" and the id. */
  createIdempotencyKey?(accountId: string): string;
}

/** Its message is written for people. */
export class AccountSetupError extends Error {
  override name = 'AccountSetupError';
}

type Run = Required<Omit<LinkedReadinessRequest, 'accounts'>> & { owner: WorkOwner };
type Approval = Extract<LinkedApprovalPreparation, { ready: false }> & { accountId: string };

const WALLET_TYPES = new Set(['magic_proxy', 'safe', 'deposit_wallet']);
const APPROVAL_WAITS_MS = [1500, 2500, 4000, 6000, 8000];
const notSigned = () =>
  new AccountSetupError(t('accounts.setup.notSigned', 'The device did not sign account setup.'));

/**
 * Authenticates accounts with the venue and completes their approvals, with one unlock for each key. Accounts whose
 * key is not here are left alone. List the accounts again afterwards to see what has changed.
 */
export async function ensureLinkedPredictionAccountsReady({
  userId,
  accounts,
  api,
  signer = linkedPredictionAccountSigner,
  createIdempotencyKey = (accountId) => createKey(`linked-approval-${accountId}`),
}: LinkedReadinessRequest): Promise<void> {
  const run = { userId, api, signer, createIdempotencyKey, owner: noteOwner() };
  for (const [signerAddress, group] of groupBySigner(accounts)) {
    if (await run.owner.settle(signer.isAvailable(userId, signerAddress))) {
      await readyGroup(run, signerAddress, group);
    }
  }
}

function groupBySigner(accounts: readonly LinkedPredictionAccount[]) {
  const groups = new Map<string, LinkedPredictionAccount[]>();
  for (const account of accounts) {
    const address = account.signerAddress?.toLowerCase();
    if (!address || account.ownershipStatus !== 'verified' || !WALLET_TYPES.has(account.walletType)) continue;
    groups.set(address, [...(groups.get(address) ?? []), account]);
  }
  return groups;
}

async function readyGroup(run: Run, signerAddress: string, group: LinkedPredictionAccount[]): Promise<void> {
  const { userId, api, signer, owner } = run;
  // The venue knows the key, not the account: authenticating one account serves them all.
  const loginId = group.find((account) => account.providerAuthentication !== 'ready')?.accountId;
  const challenge = loginId ? await owner.settle(api.createAuthenticationChallenge(loginId)) : undefined;
  const preparing = group.map(async ({ accountId }) => {
    const preparation = await api.prepareApprovals(accountId);
    return preparation.ready ? [] : [{ ...preparation, accountId }];
  });
  const approvals = (await owner.settle(Promise.all(preparing))).flat();

  const requests = approvals.map(toSigningRequest);
  if (challenge)
    requests.unshift({ id: `auth:${loginId}`, kind: 'typed_data', typedData: challenge.typedData });
  if (requests.length === 0) return;
  const signatures = await owner.settle(signer.signBatch({ userId, signerAddress, requests }));
  const signatureOf = (id: string) => {
    const signature = signatures[id];
    if (!signature) throw notSigned();
    return signature;
  };

  if (loginId && challenge) {
    await owner.settle(
      api.completeAuthentication(loginId, challenge.challengeId, signatureOf(`auth:${loginId}`)),
    );
  }
  await Promise.all(
    approvals.map(async (approval) => approve(run, approval, signatureOf(`approval:${approval.accountId}`))),
  );
}

function toSigningRequest({ accountId, signingPayload }: Approval): SigningRequest {
  const { mode, typedData, hashToSign } = signingPayload;
  const id = `approval:${accountId}`;
  if (mode !== 'typed_data') return { id, kind: 'message', message: bytesOfHash(hashToSign ?? '') };
  if (!typedData) throw notSigned();
  return { id, kind: 'typed_data', typedData };
}

async function approve(run: Run, { accountId, preparationId }: Approval, signature: string): Promise<void> {
  const { api, owner } = run;
  const key = run.createIdempotencyKey(accountId);
  if ((await owner.settle(api.submitApprovals(accountId, preparationId, signature, key))).ready) return;
  for (const wait of APPROVAL_WAITS_MS) {
    await owner.settle(new Promise((resolve) => setTimeout(resolve, wait)));
    if ((await owner.settle(api.getApprovalStatus(accountId))).ready) return;
  }
  throw new AccountSetupError(
    t('accounts.setup.confirming', 'Polymarket account configuration is still confirming.'),
  );
}
