/** The steps of setting an agent up and unlocking it, for every kind of wallet. Each throws when it fails. */

import { createSharedRuns } from '@/core/session/sharedRuns';
import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';
import { verifyAgentApproval } from '../approvals/accountStatus';
import type { Approver } from '../approvals/approvers';
import { loadClients, loadInfoClient } from '../loadClients';
import { noteSigner } from '../secure/signerGuard';
import { setReferrer } from './accountChecks';
import { discardAgent } from './agentSession';
import type { AgentCapabilities } from './agentStore';
import {
  decryptAgentPrivateKeyForMPC,
  type EncryptedAgentKey,
  encryptAgentPrivateKeyForMPC,
  isMPCEncryptedIV,
} from './keys/agentEncryption';
import { getMPCAgentEncryptionSecret } from './keys/agentSecrets';
import { type SecureAgentData, storeSecureAgentData } from './keys/secureAgentData';

export const setupAgainMessage = () =>
  translate('hyperliquid.agent.setUpAgain', 'Trading session needs to be set up again.');

export class OtherWalletKindError extends Error {
  override name = 'OtherWalletKindError';
  constructor() {
    super(
      translate(
        'hyperliquid.agent.otherWallet',
        'Agent was created with a different wallet type. Please set up again.',
      ),
    );
  }
}

export class RenewalFailedError extends Error {
  override name = 'RenewalFailedError';
  constructor(cause: unknown) {
    super(
      translate('hyperliquid.agent.notRefreshed', 'Failed to refresh trading session. Please try again.'),
      {
        cause,
      },
    );
  }
}

const loadAgentWallet = () => import('./keys/agentWallet');

export interface NewAgent {
  agentAddress: string;
  agentName: string;
  capabilities: AgentCapabilities;
}

interface SetupOptions {
  encrypt(privateKey: string): Promise<EncryptedAgentKey>;
  /** The owner signs the switch to a unified account too. Otherwise the agent makes it later. */
  unifyAccount: boolean;
  /** Called in the same turn in which the agent is unlocked. */
  onStored?(agent: NewAgent, privateKey: string): void;
}

const shareCreation = createSharedRuns<NewAgent>(noteSigner);

/**
 * Makes an agent, has the owner approve it and the builder fee, stores its key and unlocks it. Whoever asks again
 * meanwhile gets the same one: the exchange would drop the first for the second, and the device might keep the first.
 */
export const createAgent = (approver: Approver, options: SetupOptions): Promise<NewAgent> =>
  shareCreation(approver.owner.toLowerCase(), () => makeAgent(approver, options));

async function makeAgent(
  approver: Approver,
  { encrypt, unifyAccount, onStored }: SetupOptions,
): Promise<NewAgent> {
  const { owner, work } = approver;
  const succeeds = (step: Promise<unknown>) =>
    work.settle(
      step.then(
        () => true,
        () => false,
      ),
    );

  const [wallets, clients] = await work.settle(Promise.all([loadAgentWallet(), loadClients()]));
  const { address: agentAddress, privateKey } = wallets.generateAgentWallet();
  const { encryptedKey, iv } = await work.settle(encrypt(privateKey));
  const agentName = wallets.getDefaultAgentName();
  await approver.approveAgent({ agentAddress, agentName });
  const capabilities = {
    builderFeeApproved: await succeeds(approver.approveBuilderFee()),
    unifiedAccountEnabled: unifyAccount && (await succeeds(approver.unifyAccount())),
    hip3Enabled: false,
  };

  await storeSecureAgentData(owner, { encryptedPrivateKey: encryptedKey, iv });
  // A logout during the write has looked for the key before it was there.
  if (!work.isCurrent()) await discardAgent(owner);
  work.assertCurrent();

  const agent = { agentAddress, agentName, capabilities };
  onStored?.(agent, privateKey);
  clients.createAgentExchangeClient({ privateKey, ownerAddress: owner });
  await work.settle(setReferrer(owner));
  return agent;
}

/** Approves the key's agent again when the exchange no longer lists it, or only for less than a day. */
export async function renewIfDue(approver: Approver, privateKey: string): Promise<void> {
  const { owner, work } = approver;
  const { restoreAgentWallet, getDefaultAgentName } = await loadAgentWallet();
  const agentAddress = restoreAgentWallet(privateKey).address;
  const { needsReapproval } = await work.settle(verifyAgentApproval(owner, agentAddress));
  if (!needsReapproval) return;
  toasts.info(translate('hyperliquid.agent.refreshing', 'Refreshing trading session...'));
  try {
    await approver.approveAgent({ agentAddress, agentName: getDefaultAgentName() });
  } catch (error) {
    work.assertCurrent();
    throw new RenewalFailedError(error);
  }
  toasts.success(translate('hyperliquid.agent.refreshed', 'Trading session refreshed'));
}

export async function enableDexAbstractionIfOff(approver: Approver): Promise<void> {
  const isOn = await (await loadInfoClient()).userDexAbstraction({ user: approver.owner });
  approver.work.assertCurrent();
  if (isOn !== true) await approver.enableDexAbstraction();
}

export const encryptForMPC = (owner: string) => async (privateKey: string) =>
  encryptAgentPrivateKeyForMPC(privateKey, await getMPCAgentEncryptionSecret(owner));

export async function decryptForMPC(
  owner: string,
  { encryptedPrivateKey, iv }: SecureAgentData,
): Promise<string> {
  if (!isMPCEncryptedIV(iv)) throw new OtherWalletKindError();
  return decryptAgentPrivateKeyForMPC(encryptedPrivateKey, iv, await getMPCAgentEncryptionSecret(owner));
}
