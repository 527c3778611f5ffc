import { useAuthStore } from '@/core/auth/authStore';
import { updateUser as updateProfile } from '@/core/auth/profileUpdate';
import { askingPerson } from '@/core/chains/venue/agreedApprovals';
import { repeatWhileBusy } from '@/core/chains/venue/busyWallet';
import type { SetupStatus } from '@/core/predictions/trading/setup';
import type { UnknownRecord } from '@/core/records';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { PredictionPlatformService } from '../platformService';
import { STILL_CONFIRMING } from './enableErrors';
import { refreshSetupQueries } from './setupQueryKeys';
import { areApprovalsMissing, type SetupStepId } from './setupState';
import {
  deployDepositWallet,
  NO_APPROVAL_PAYLOAD,
  needPlatformService,
  runPlatformAuth,
  type SetupAccount,
  sendDepositApprovals,
} from './setupSteps';
import { MANAGED_WALLET_TYPE, readStoredWallets } from './storedWallets';

export interface ManagedSetup {
  /** The person's own EVM wallet, which owns the deposit wallet. */
  ownerAddress: string;
  getAccount(): Promise<SetupAccount>;
  service: PredictionPlatformService;
  updateUser(changes: UnknownRecord): Promise<boolean>;
}

interface RunOptions {
  /** Goes through every step, whatever the setup status says. */
  everyStep?: boolean;
  /** Nobody has pressed anything, so that nobody is asked either. */
  isAutomatic?: boolean;
  /** Hears the step that is under way, and each later one. */
  onStep?(stepId: SetupStepId): void;
}

interface SetupOutcome {
  proxyAddress: string;
  /** False while approvals that were sent don't show yet. */
  isConfirmed: boolean;
}

interface Run {
  owner: WorkOwner;
  ownerAddress: string;
  step: SetupStepId;
  /** Somebody waits for it, and can be asked. */
  isPressed: boolean;
  listeners: Set<(stepId: SetupStepId) => void>;
}

/** The setup of the signed-in person's account, signed by their own wallet. */
export function managedSetupOf(
  sdk: NuvraSDK | null,
  ownerAddress: string,
  platform = 'polymarket',
): ManagedSetup {
  return {
    ownerAddress,
    getAccount: () => secureCoreService.getEvmAccountForSigning({ reason: 'generic' }, ownerAddress),
    service: needPlatformService(sdk, platform),
    updateUser: (changes) => updateProfile(sdk, changes),
  };
}

let running: { run: Run; outcome: Promise<SetupOutcome> } | undefined;

/**
 * Makes the deposit wallet, authenticates and approves, as far as that is still to do. The background pass, the setup
 * sheet and an order may all ask at once: they share one run, so that nothing is signed twice.
 */
export function runManagedSetup(setup: ManagedSetup, { everyStep, isAutomatic, onStep }: RunOptions = {}) {
  const { ownerAddress } = setup;
  if (!running?.run.owner.isCurrent() || !sameEvmAddress(running.run.ownerAddress, ownerAddress)) {
    const run: Run = {
      owner: noteOwner(),
      ownerAddress,
      step: 'proxy_deploy',
      isPressed: false,
      listeners: new Set(),
    };
    const work = () => walkSteps(setup, run, everyStep === true);
    const outcome = askingPerson(() => run.isPressed, work).finally(() => {
      if (running?.run === run) running = undefined;
    });
    running = { run, outcome };
  }
  const { run, outcome } = running;
  run.isPressed ||= !isAutomatic;
  if (onStep) run.listeners.add(onStep);
  onStep?.(run.step);
  return outcome;
}

async function walkSteps(setup: ManagedSetup, run: Run, everyStep: boolean): Promise<SetupOutcome> {
  const { service, ownerAddress } = setup;
  const { settle } = run.owner;
  const reach = (step: SetupStepId) => {
    run.step = step;
    for (const listener of run.listeners) listener(step);
  };
  const lacksApprovals = async (proxyAddress: string) =>
    areApprovalsMissing(
      await settle(service.getApprovalStatus(ownerAddress, proxyAddress, MANAGED_WALLET_TYPE)),
    );

  const stored = readStoredWallets(useAuthStore.getState().user);
  const reported: SetupStatus = everyStep ? {} : await settle(service.getSetupStatus());
  // What is said of an old Safe says nothing of the deposit wallet that replaces it.
  const status = sameEvmAddress(reported.proxyAddress, stored.legacySafe) ? {} : reported;
  const deployed = (status.proxyDeployed === true && status.proxyAddress) || undefined;
  const lackedApprovals = deployed ? await lacksApprovals(deployed) : undefined;

  if (deployed && status.credentialsStored === true && !lackedApprovals) {
    if (!sameEvmAddress(stored.depositWallet, deployed)) await saveWallet(setup, deployed);
    return { proxyAddress: deployed, isConfirmed: true };
  }

  const account = await settle(setup.getAccount());
  if (!sameEvmAddress(account.address, ownerAddress)) {
    throw new Error('Managed prediction signer does not match the Nuvra account.');
  }
  try {
    const made = deployed ? undefined : await settle(deployDepositWallet(service, account));
    const proxyAddress = made?.proxyAddress ?? status.proxyAddress;
    if (!proxyAddress) {
      throw new Error(
        everyStep
          ? 'Deposit wallet setup did not return a wallet address.'
          : 'Polymarket account deployment did not return an address.',
      );
    }
    await settle(saveWallet(setup, proxyAddress));
    const needsAll = everyStep || made?.isNew === true;

    reach('auth');
    if (needsAll || status.credentialsStored !== true) {
      const auth = runPlatformAuth(service, account, 'polymarket', proxyAddress, MANAGED_WALLET_TYPE);
      if (!(await settle(auth))) throw new Error('Polymarket authentication payload is unavailable.');
    }

    reach('approvals');
    if (!needsAll && !(lackedApprovals ?? (await lacksApprovals(proxyAddress)))) {
      return { proxyAddress, isConfirmed: true };
    }
    const wereSent = await settle(
      // What is approved twice costs nothing.
      repeatWhileBusy(() => sendDepositApprovals(service, account, proxyAddress)),
    );
    // After they were sent, a look that fails says nothing of them.
    const isMissing = lacksApprovals(proxyAddress).catch((error) => wereSent || Promise.reject(error));
    const isConfirmed = !(await isMissing);
    // Without any to send, they may have been sent before: whoever has pressed waits for them.
    if (!isConfirmed && !wereSent && !everyStep && !run.isPressed) throw new Error(NO_APPROVAL_PAYLOAD);
    return { proxyAddress, isConfirmed };
  } finally {
    // The steps before a failed one stay done.
    if (run.owner.isCurrent()) void refreshSetupQueries();
  }
}

/** The screens know the wallet only from the profile. */
async function saveWallet({ updateUser }: ManagedSetup, proxyAddress: string): Promise<void> {
  const { user, requestProfileRefresh } = useAuthStore.getState();
  const changes = { polymarketProxyAddress: proxyAddress, polymarketWalletType: MANAGED_WALLET_TYPE };
  if (!(await noteOwner().settle(updateUser(changes)))) {
    throw new Error(
      translate('tradingSetup.error.notSaved', 'Your trading wallet could not be saved. Please try again.'),
    );
  }
  // The backend has noted the replaced Safe, where money may still lie; the update's answer doesn't tell.
  if (readStoredWallets(user).walletType === 'safe') requestProfileRefresh();
}

/** Settles once the managed account is deployed, authenticated and approved. It asks nobody anything. */
export async function ensureManagedPredictionAccountReady(
  setup: ManagedSetup,
): Promise<{ ready: true; proxyAddress: string }> {
  const { proxyAddress, isConfirmed } = await runManagedSetup(setup, { isAutomatic: true });
  if (!isConfirmed) throw new Error(STILL_CONFIRMING);
  return { ready: true, proxyAddress };
}

/** For an order that finds no deposit wallet to trade from: sets one up, and gives its address. */
export async function ensurePolymarketDepositWallet(account: SetupAccount): Promise<string> {
  const setup = {
    ...managedSetupOf(secureCoreService.getSDK(), account.address),
    getAccount: async () => account,
  };
  toasts.info(translate('tradingSetup.creating', 'Creating your Polymarket deposit wallet...'));
  return (await runManagedSetup(setup, { everyStep: true })).proxyAddress;
}
