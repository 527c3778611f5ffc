import { captureHandledError } from '@/core/analytics';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { getAccessToken } from '@/core/session';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';
import { UndecidedError } from '@/core/wallet/signing/review';
import { ensureLinkedPredictionAccountsReady } from '../linked/linkedAccountReadiness';
import { createLinkedPredictionAccountsApi } from '../linked/linkedPredictionAccountsApi';
import { loadLinkedAccounts, refreshLinkedAccounts } from '../linked/loadLinkedAccounts';
import { ensureManagedPredictionAccountReady, managedSetupOf } from './managedSetup';

interface ReadinessPass {
  sdk: NuvraSDK;
  userId: string;
  sessionId: string | null;
  /** The wallet that owns the managed account; none for somebody without a managed wallet. */
  ownerAddress: string | undefined;
}

/** Person and session of the last pass that succeeded in full. */
let completedKey: string | undefined;
/** The owner of the pass under way. */
let running: WorkOwner | undefined;

export function forgetReadiness(): void {
  completedKey = undefined;
  running = undefined;
}

onSignedOut('account readiness', forgetReadiness);

/** Readies the managed account, then the linked ones, unless that is done or under way. Failures are only reported. */
export async function runReadinessPass({
  sdk,
  userId,
  sessionId,
  ownerAddress,
}: ReadinessPass): Promise<void> {
  const key = `${userId}:${sessionId}`;
  if (key === completedKey || running?.isCurrent()) return;
  const owner = noteOwner();
  running = owner;

  let hasFailed = false;
  async function attempt(accountKind: 'managed' | 'linked', work: () => Promise<unknown>) {
    try {
      owner.assertCurrent();
      await owner.settle(work());
    } catch (error) {
      hasFailed = true;
      // What the person has to decide first waits until they press something.
      if (!owner.isCurrent() || error instanceof UndecidedError) return;
      captureHandledError(error, {
        location: 'prediction.account-readiness.session',
        level: 'warning',
        tags: { feature: 'prediction', action: 'automatic_readiness', account_kind: accountKind },
      });
    }
  }

  if (ownerAddress) {
    await attempt('managed', () => ensureManagedPredictionAccountReady(managedSetupOf(sdk, ownerAddress)));
  }
  await attempt('linked', async () => {
    const api = createLinkedPredictionAccountsApi(getAccessToken);
    const accounts = await owner.settle(loadLinkedAccounts(userId, api));
    await owner.settle(ensureLinkedPredictionAccountsReady({ userId, accounts, api, isAutomatic: true }));
    await refreshLinkedAccounts(userId, api);
  });

  // The markers may be those of the next person's pass by now.
  if (running !== owner) return;
  running = undefined;
  if (!hasFailed) completedKey = key;
}
