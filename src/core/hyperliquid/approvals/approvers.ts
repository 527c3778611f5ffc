import { readText } from '@/core/records';
import type { WorkOwner } from '@/core/session/owner';
import { t } from '@/core/translate';
import { signTypedDataWithMPC, type TypedDataTypes } from '@/core/wallet/signing/signWithMPC';
import { loadClients, loadInfoClient } from '../loadClients';
import { nextNonce } from '../nonces';
import {
  guardSigner,
  noteSignerFor,
  ownAction,
  type TypedDataSigner,
  toActionWallet,
} from '../secure/signerGuard';
import {
  fetchBuilderFeeStatus,
  getHyperliquidAbstractionCapabilities,
  verifyAgentApproval,
} from './accountStatus';
import {
  type ApproveAgent,
  ApproveAgentTypes,
  ApproveBuilderFeeTypes,
  buildApproveAgentMessage,
  buildApproveBuilderFeeMessage,
  buildUserDexAbstractionMessage,
  buildUserSetAbstractionMessage,
  getHyperliquidSigningDomain,
  type HyperliquidExchangeResponse,
  postApproveAgent,
  postApproveBuilderFee,
  postUserDexAbstraction,
  postUserSetAbstraction,
  type Signed,
  UserDexAbstractionTypes,
  UserSetAbstractionTypes,
} from './approvalActions';
import { builderApprovalOf, fetchBuilderConfig } from './builderConfig';

/**
 * An owner's wallet for the length of one procedure. Each approval rejects unless the exchange has accepted it, and
 * none is signed or sent after the person, the wallet or the network has changed.
 */
export interface Approver {
  owner: string;
  work: WorkOwner;
  approveAgent(agent: ApproveAgent): Promise<unknown>;
  approveBuilderFee(): Promise<unknown>;
  enableDexAbstraction(): Promise<unknown>;
  unifyAccount(): Promise<unknown>;
}

export const builderFeeFailed = () => t('hyperliquid.agent.feeFailed', 'Failed to approve builder fee');
export const dexAbstractionFailed = () =>
  t('hip4.readiness.hip3NotEnabled', 'Failed to enable HIP-3 trading');

const builderApproval = async (work: WorkOwner) => builderApprovalOf(await work.settle(fetchBuilderConfig()));

export function mpcApprover(owner: string): Approver {
  const work = noteSignerFor(owner);

  async function sign<Fields>(
    types: TypedDataTypes,
    build: (fields: Fields & { nonce: number }) => Record<string, unknown>,
    fields: Fields,
  ): Promise<Signed<Fields>> {
    work.assertCurrent();
    const stamped = { ...fields, nonce: nextNonce() };
    const signature = await work.settle(
      signTypedDataWithMPC(
        {
          domain: getHyperliquidSigningDomain(),
          types,
          primaryType: Object.keys(types)[0],
          message: build(stamped),
          chain: 'evm',
        },
        ownAction,
      ),
    );
    return { ...stamped, signature };
  }

  /** When the request itself has failed, only its answer may have been lost: then the account tells. */
  async function expectOk(
    request: Promise<HyperliquidExchangeResponse>,
    isDone: () => Promise<boolean>,
    otherwise: string,
  ): Promise<void> {
    const answer = request.catch(async (failure): Promise<HyperliquidExchangeResponse> => {
      if (await isDone().catch(() => false)) return { status: 'ok' };
      throw failure;
    });
    const { status, error, response } = await work.settle(answer);
    if (status !== 'ok') throw new Error(readText(error) ?? readText(response) ?? otherwise);
  }

  return {
    owner,
    work,
    async approveAgent(agent) {
      const signed = await sign(ApproveAgentTypes, buildApproveAgentMessage, agent);
      await expectOk(
        postApproveAgent(signed),
        async () => !(await verifyAgentApproval(owner, agent.agentAddress)).needsReapproval,
        t('hyperliquid.agent.notApproved', 'Failed to approve agent on Hyperliquid'),
      );
    },
    async approveBuilderFee() {
      const signed = await sign(
        ApproveBuilderFeeTypes,
        buildApproveBuilderFeeMessage,
        await builderApproval(work),
      );
      await expectOk(
        postApproveBuilderFee(signed),
        async () => (await fetchBuilderFeeStatus(owner)).isApproved,
        builderFeeFailed(),
      );
    },
    async enableDexAbstraction() {
      const fields = { user: owner, enabled: true };
      const signed = await sign(UserDexAbstractionTypes, buildUserDexAbstractionMessage, fields);
      await expectOk(
        postUserDexAbstraction(signed),
        async () => (await loadInfoClient()).userDexAbstraction({ user: owner }).then(Boolean),
        dexAbstractionFailed(),
      );
    },
    async unifyAccount() {
      const fields = { user: owner, abstraction: 'unifiedAccount' };
      const signed = await sign(UserSetAbstractionTypes, buildUserSetAbstractionMessage, fields);
      await expectOk(
        postUserSetAbstraction(signed),
        async () => {
          const mode = await (await loadInfoClient()).userAbstraction({ user: owner });
          return getHyperliquidAbstractionCapabilities(mode, false).unifiedAccountEnabled;
        },
        'Failed to enable the unified account',
      );
    },
  };
}

/** For a wallet that signs on the device: the exchange's library forms and posts its actions. */
export async function localApprover(owner: string, wallet: TypedDataSigner): Promise<Approver> {
  const work = noteSignerFor(owner);
  const { createExchangeClient } = await work.settle(loadClients());
  const client = createExchangeClient(toActionWallet(guardSigner(wallet, work)));
  return {
    owner,
    work,
    approveAgent: (agent) => work.settle(client.approveAgent(agent)),
    approveBuilderFee: async () => work.settle(client.approveBuilderFee(await builderApproval(work))),
    enableDexAbstraction: () => work.settle(client.userDexAbstraction({ user: owner, enabled: true })),
    unifyAccount: () =>
      work.settle(client.userSetAbstraction({ user: owner, abstraction: 'unifiedAccount' })),
  };
}
