import { reviewVenueLogin } from '@/core/chains/venue/loginReview';
import { reviewBatch, venueApprovals } from '@/core/chains/venue/walletReviews';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { t } from '@/core/translate';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { createIdempotencyKey as createKey } from '../idempotency';
import type { LinkedApprovalPreparation, LinkedPredictionAccount } from './linkedAccountRecords';
import type { LinkedPredictionAccountsApi } from './linkedPredictionAccountsApi';
import { reviewHash, signsRelayedHash, walletOf } from './linkedReviews';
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
  /** Nobody has pressed anything. Approvals that can't be compared with anything wait until somebody does. */
  isAutomatic?: boolean;
  /** The account that the person wants to use. Others whose approvals are refused don't hold it up. Default: all. */
  wantedId?: string;
}

/** Its message is written for people. */
export class AccountSetupError extends Error {
  override name = 'AccountSetupError';
}

type Run = Required<Omit<LinkedReadinessRequest, 'accounts' | 'wantedId'>> &
  Pick<LinkedReadinessRequest, 'wantedId'> & { owner: WorkOwner };
type Approval = Extract<LinkedApprovalPreparation, { ready: false }> & { account: LinkedPredictionAccount };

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
  isAutomatic = false,
  wantedId,
}: LinkedReadinessRequest): Promise<void> {
  const run = { userId, api, signer, createIdempotencyKey, isAutomatic, wantedId, owner: noteOwner() };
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
  const preparing = group.map(async (account) => {
    const preparation = await api.prepareApprovals(account.accountId);
    if (preparation.ready) return [];
    const isRelayed = signsRelayedHash(account) && preparation.signingPayload.mode !== 'typed_data';
    return run.isAutomatic && isRelayed ? [] : [{ ...preparation, account }];
  });
  const asked = (await owner.settle(Promise.all(preparing))).flat();
  const approvals: Approval[] = [];
  const requests: SigningRequest[] = [];
  for (const approval of asked) {
    const request = await owner.settle(toSigningRequest(approval));
    const refusal = await owner.settle(findRefusal(request));
    if (refusal && (!run.wantedId || run.wantedId === approval.account.accountId)) throw refusal;
    if (refusal) continue;
    approvals.push(approval);
    requests.push(request);
  }
  if (challenge)
    requests.unshift({
      id: `auth:${loginId}`,
      kind: 'typed_data',
      typedData: challenge.typedData,
      review: reviewVenueLogin(signerAddress),
    });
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
    approvals.map(async (approval) =>
      approve(run, approval, signatureOf(`approval:${approval.account.accountId}`)),
    ),
  );
}

async function toSigningRequest({ account, signingPayload }: Approval): Promise<SigningRequest> {
  const { mode, typedData, hashToSign, safeTransaction } = signingPayload;
  const id = `approval:${account.accountId}`;
  const approvals = venueApprovals(walletOf(account));
  if (mode !== 'typed_data') {
    const review = await reviewHash(account, approvals, safeTransaction);
    return { id, kind: 'message', message: bytesOfHash(hashToSign ?? ''), review };
  }
  if (!typedData) throw notSigned();
  return { id, kind: 'typed_data', typedData, review: reviewBatch(approvals) };
}

async function findRefusal(request: SigningRequest): Promise<NotReviewedError | undefined> {
  try {
    await (request.kind === 'message'
      ? request.review.pass(request.message)
      : request.review.pass(request.typedData));
    return undefined;
  } catch (error) {
    if (error instanceof NotReviewedError) return error;
    throw error;
  }
}

async function approve(run: Run, { account, preparationId }: Approval, signature: string): Promise<void> {
  const { accountId } = account;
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
