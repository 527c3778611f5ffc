import { captureHandledError } from '@/core/analytics';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { getSessionState } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError, MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { useMPCStore } from '@/core/wallet/mpcStore';
import { UndecidedError } from '@/core/wallet/signing/review';
import { syncManagedWallets } from '@/core/wallet/syncManagedWallets';
import { getCurrentWalletType } from '@/core/wallet/walletType';
import { parseEnableError } from './enableErrors';
import { refreshSetupQueries } from './setupQueryKeys';
import { type EnableTradingCallbacks, SETUP_STEP_IDS, type SetupStepId } from './setupState';

/** Sets the account up because the person asked for it, and tells how it goes. Never fails. */
export async function enableTrading(
  { platform, sdk, evmAddress }: { platform: string; sdk: NuvraSDK | null; evmAddress: string | null },
  callbacks: EnableTradingCallbacks = {},
): Promise<void> {
  const owner = noteOwner();
  let step: SetupStepId = 'proxy_deploy';
  /** Steps that had nothing to do are passed on the way. */
  const advanceTo = (target: SetupStepId) => {
    for (const next of SETUP_STEP_IDS.slice(
      SETUP_STEP_IDS.indexOf(step) + 1,
      SETUP_STEP_IDS.indexOf(target) + 1,
    )) {
      callbacks.onStepComplete?.(step);
      step = next;
      callbacks.onStepStart?.(step);
    }
  };
  try {
    callbacks.onStepStart?.(step);
    if (getSessionState().status === 'signed_out') throw new MPCAuthExpiredError();
    if (!sdk) throw new Error('SDK not initialized');
    await owner.settle(loadMissingWallets());
    const signer = evmAddress ?? useMPCStore.getState().wallets.evm?.address;
    if (!signer) throw new Error('No wallet available');
    const { setUpPlatform } = await owner.settle(import('./platformSetup'));
    await owner.settle(setUpPlatform(platform, sdk, signer, advanceTo));
    // Whoever hears of the end finds the screens ready.
    await owner.settle(refreshSetupQueries());
    callbacks.onStepComplete?.(step);
    callbacks.onFlowComplete?.();
  } catch (error) {
    // The checklist and the screen are the next person's by now.
    if (!owner.isCurrent()) return;
    const message = parseEnableError(error, platform);
    if (callbacks.onStepFailed) callbacks.onStepFailed(step, message);
    else toasts.error(message);
    if (isMPCAuthExpiredError(error)) return expireMPCSession();
    // Whoever has said no to a question has done nothing wrong.
    if (!(error instanceof UndecidedError)) {
      captureHandledError(error, {
        location: 'prediction.useUnifiedTradingSetup.enableTrading',
        level: 'warning',
        tags: { feature: 'prediction', platform, action: 'enable_trading', step },
      });
    }
    void refreshSetupQueries();
  }
}

/** Without wallets an account that is set up would seem to have nothing to do, and still could not trade. */
async function loadMissingWallets(): Promise<void> {
  const session = getSessionState();
  const hasWallet = () => useMPCStore.getState().wallets.evm !== null || getCurrentWalletType() === 'eoa';
  if (hasWallet() || session.status !== 'signed_in') return;
  await syncManagedWallets(session.email);
  if (hasWallet()) return;
  throw new Error(
    translate('tradingSetup.error.noWallet', 'Your wallet could not be loaded. Please try again.'),
  );
}
