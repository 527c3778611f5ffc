/*
 * Decides whether a linked account may trade and serves the two steps that lead there,
 * authentication with the venue and token approvals. In each step something to sign is handed out
 * and remembered under an id, and the signature that comes back is checked against what was
 * remembered. Submitted approvals do not count at once: the time of their confirmation is noted,
 * and the first check after it marks the account as approved. The order and combo routes use the
 * exported checks as their gate.
 */
import { backend, bodyOf, createRepeats, needLinkedKey, notFound, Refusal, stableId } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { hasHabit } from '../../world/money/habits.ts';
import { missingApprovals } from '../../world/venue/approvals.ts';
import {
  authenticateSigner,
  batchFor,
  type LinkedAccount,
  modeOf,
  needSignedBy,
  type ToSign,
} from '../../world/venue/linkedAccounts.ts';
import { safeTransactionOf } from '../../world/venue/safeTransactions.ts';
import { venueAccountOf } from '../../world/venue/venueAccount.ts';
import { approvalTimeOf } from '../../world/venue/venueSetup.ts';
import { loginToSign } from '../../world/venue/venueSigning.ts';
import { walletNonce } from '../../world/venue/venueWallet.ts';
import { ACCOUNT, addressed } from './addressed.ts';

const state = defineState(() => ({
  /** Challenges and approvals that were handed out to be signed. */
  asked: new Map<string, { kind: 'challenge' | 'approval'; accountId: string; toSign: ToSign }>(),
  submissions: createRepeats<void>(),
  /** By holder: when its submitted approvals are on the chain. */
  approvedAt: new Map<string, number>(),
  approvalMs: 0,
}));

/** From now on, the approvals of linked accounts take this long. */
export function delayLinkedApprovals(sandbox: Sandbox, approvalMs: number): void {
  state(sandbox).approvalMs = approvalMs;
}

function isApproved(sandbox: Sandbox, { holder }: LinkedAccount): boolean {
  const account = venueAccountOf(sandbox, holder);
  const { approvedAt } = state(sandbox);
  // No timer runs; the account turns approved when somebody asks. With approvals submitted at
  // 10000 that take 5000 ms, a check at 14999 says no and one at 15000 says yes. A holder without
  // a submission compares with infinity and is never due.
  if (sandbox.now() >= (approvedAt.get(holder) ?? Number.POSITIVE_INFINITY)) {
    // Once used, the time is dropped, so it cannot approve the account a second time if the flag
    // is ever taken back.
    approvedAt.delete(holder);
    account.isApproved = true;
  }
  return account.isApproved;
}

export function needAuthenticated(sandbox: Sandbox, { holder }: LinkedAccount): void {
  if (venueAccountOf(sandbox, holder).isAuthorized) return;
  throw new Refusal(409, 'PROVIDER_AUTHENTICATION_REQUIRED', 'Authorize this account with Polymarket first.');
}

export function needReady(sandbox: Sandbox, account: LinkedAccount): void {
  // Authentication comes first, so an account that lacks both is told of the first step to take.
  needAuthenticated(sandbox, account);
  if (!isApproved(sandbox, account))
    throw new Refusal(409, 'APPROVALS_REQUIRED', 'Token approvals are missing.');
}

/** What a linked account needs before it can trade: authentication with the venue, and approvals. */
export function linkedReadiness(sandbox: Sandbox): void {
  type Kind = 'challenge' | 'approval';
  const nowInSeconds = () => Math.floor(sandbox.now() / 1000);

  function ask(kind: Kind, { accountId }: LinkedAccount, toSign: ToSign): string {
    const { asked } = state(sandbox);
    // The id is made from the number of entries so far. Entries are not removed after an answer,
    // and removing them could give out the same id twice.
    const id = stableId(kind, asked.size);
    asked.set(id, { kind, accountId, toSign });
    return id;
  }
  function needAnswer(kind: Kind, account: LinkedAccount, id: unknown, signature: unknown): void {
    const asked = state(sandbox).asked.get(String(id));
    // An unknown id, one of the other kind and one of another account all end in the same refusal,
    // so a login challenge cannot be answered as an approval.
    if (asked?.kind !== kind || asked.accountId !== account.accountId) throw notFound(`This ${kind}`);
    needSignedBy(account.signer, asked.toSign, signature);
  }

  backend(sandbox, (routes) => {
    routes.post(`${ACCOUNT}/provider-authentication/challenge`, (c) => {
      const { account } = addressed(sandbox, c);
      const typedData = loginToSign(account.signer, String(nowInSeconds()));
      return c.json({ challengeId: ask('challenge', account, { typedData }), typedData });
    });
    routes.post(`${ACCOUNT}/provider-authentication`, async (c) => {
      const { account } = addressed(sandbox, c);
      const { challengeId, signature } = await bodyOf(c);
      needAnswer('challenge', account, challengeId, signature);
      authenticateSigner(sandbox, account.signer);
      return c.json({ providerAuthentication: 'ready' });
    });

    // Asking is not a pure read: it can be the call that turns due approvals into approved ones.
    routes.get(`${ACCOUNT}/approvals`, (c) =>
      c.json({ ready: isApproved(sandbox, addressed(sandbox, c).account) }),
    );
    routes.post(`${ACCOUNT}/approval-preparations`, (c) => {
      const { account } = addressed(sandbox, c);
      if (isApproved(sandbox, account)) return c.json({ ready: true });
      const { address: wallet, walletType } = account;
      // One hour from now, in seconds.
      const deadline = nowInSeconds() + 3600;
      const calls = missingApprovals(sandbox, wallet);
      const toSign = batchFor(sandbox, account, { wallet, deadline, calls });
      // What is remembered is the same object that goes into the payload, so the later check fits
      // what the device was given.
      const preparationId = ask('approval', account, toSign);
      // Only a safe wallet is sent the transaction itself, and not when it has this habit.
      // Otherwise safeTransaction is undefined and JSON leaves it out.
      const isTold = walletType === 'safe' && !hasHabit(sandbox, 'tells-only-the-hash-of-approvals', wallet);
      const safeTransaction = isTold ? safeTransactionOf(calls, walletNonce(sandbox, wallet)) : undefined;
      const signingPayload = { mode: modeOf(toSign), ...toSign, safeTransaction };
      return c.json({ ready: false, preparationId, signingPayload });
    });
    routes.post(`${ACCOUNT}/approvals`, async (c) => {
      const { person, account } = addressed(sandbox, c);
      const key = needLinkedKey(c);
      const { preparationId, signature } = await bodyOf(c);
      needAuthenticated(sandbox, account);
      needAnswer('approval', account, preparationId, signature);
      const { submissions, approvedAt, approvalMs } = state(sandbox);
      submissions.once(person.id, key, preparationId, () => {
        // Zero means that no delay is set, so a lever call with 0 brings back the account's usual
        // time.
        const takesMs = approvalMs || approvalTimeOf(sandbox, account.address);
        // A second submission under a new key does not push back a confirmation that is already
        // pending.
        if (!approvedAt.has(account.holder)) approvedAt.set(account.holder, sandbox.now() + takesMs);
      });
      // Mostly still false at this point, and the client learns of the change by asking again.
      return c.json({ ready: isApproved(sandbox, account) });
    });
  });

  addLever(sandbox, {
    path: '/linked-approvals',
    name: 'Delay approvals of linked accounts',
    about: 'Approvals of linked accounts take this long to be confirmed.',
    fields: { delayMs: field.number('Milliseconds', { example: '5000' }) },
    run({ delayMs }) {
      // Counts for submissions from now on. Those already pending keep the time they were given.
      delayLinkedApprovals(sandbox, delayMs);
      return { message: `Approvals now take ${delayMs} ms.` };
    },
  });
}
