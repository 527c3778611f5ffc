import { readText } from '@/core/records';
import type { WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { signTypedDataWithMPC, type TypedDataTypes } from '@/core/wallet/signing/signWithMPC';
import { explainRefusal } from '../errors';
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

export const builderFeeFailed = () =>
  translate('hyperliquid.agent.feeFailed', 'Failed to approve builder fee');
export const dexAbstractionFailed = () =>
  translate('hip4.readiness.hip3NotEnabled', 'Failed to enable HIP-3 trading');

const builderApproval = async (work: WorkOwner) => builderApprovalOf(await work.settle(fetchBuilderConfig()));

/**
 * Waits for the exchange's answer to an approval. Where it is no success, only the answer may have been lost, or it
 * refuses the second copy of a request that the network has repeated: then the account tells.
 */
function watchApprovals(owner: string, work: WorkOwner) {
  return {
    settle: (request: Promise<unknown>, isDone: () => Promise<boolean>) =>
      work.settle(
        request.catch(async (failure) => {
          if (!(await isDone().catch(() => false))) throw failure;
        }),
      ),
    isAgentApproved:
      ({ agentAddress }: ApproveAgent) =>
      async () => {
        const { isApproved, needsReapproval } = await verifyAgentApproval(owner, agentAddress);
        return isApproved && !needsReapproval;
      },
    isBuilderFeeApproved: async () => (await fetchBuilderFeeStatus(owner)).isApproved,
    hasDexAbstraction: async () =>
      Boolean(await (await loadInfoClient()).userDexAbstraction({ user: owner })),
    async isUnified() {
      const mode = await (await loadInfoClient()).userAbstraction({ user: owner });
      return getHyperliquidAbstractionCapabilities(mode, false).unifiedAccountEnabled;
    },
  };
}

export function mpcApprover(owner: string): Approver {
  const work = noteSignerFor(owner);
  const approvals = watchApprovals(owner, work);
  const { settle } = approvals;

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

  const expectOk = (request: Promise<HyperliquidExchangeResponse>, otherwise: string) =>
    request.then(({ status, error, response }) => {
      if (status !== 'ok')
        throw new Error(explainRefusal(readText(error) ?? readText(response) ?? otherwise));
    });

  return {
    owner,
    work,
    async approveAgent(agent) {
      const signed = await sign(ApproveAgentTypes, buildApproveAgentMessage, agent);
      const notApproved = translate(
        'hyperliquid.agent.notApproved',
        'Failed to approve agent on Hyperliquid',
      );
      await settle(expectOk(postApproveAgent(signed), notApproved), approvals.isAgentApproved(agent));
    },
    async approveBuilderFee() {
      const signed = await sign(
        ApproveBuilderFeeTypes,
        buildApproveBuilderFeeMessage,
        await builderApproval(work),
      );
      await settle(
        expectOk(postApproveBuilderFee(signed), builderFeeFailed()),
        approvals.isBuilderFeeApproved,
      );
    },
    async enableDexAbstraction() {
      const fields = { user: owner, enabled: true };
      const signed = await sign(UserDexAbstractionTypes, buildUserDexAbstractionMessage, fields);
      await settle(
        expectOk(postUserDexAbstraction(signed), dexAbstractionFailed()),
        approvals.hasDexAbstraction,
      );
    },
    async unifyAccount() {
      const fields = { user: owner, abstraction: 'unifiedAccount' };
      const signed = await sign(UserSetAbstractionTypes, buildUserSetAbstractionMessage, fields);
      const otherwise = 'Failed to enable the unified account';
      await settle(expectOk(postUserSetAbstraction(signed), otherwise), approvals.isUnified);
    },
  };
}

/** For a wallet that signs on the device: the exchange's library forms and posts its actions. */
export async function localApprover(owner: string, wallet: TypedDataSigner): Promise<Approver> {
  const work = noteSignerFor(owner);
  const { createExchangeClient } = await work.settle(loadClients());
  const client = createExchangeClient(toActionWallet(guardSigner(wallet, work)));
  const approvals = watchApprovals(owner, work);
  const { settle } = approvals;
  return {
    owner,
    work,
    approveAgent: (agent) => settle(client.approveAgent(agent), approvals.isAgentApproved(agent)),
    approveBuilderFee: async () =>
      settle(client.approveBuilderFee(await builderApproval(work)), approvals.isBuilderFeeApproved),
    enableDexAbstraction: () =>
      settle(client.userDexAbstraction({ user: owner, enabled: true }), approvals.hasDexAbstraction),
    unifyAccount: () =>
      settle(client.userSetAbstraction({ user: owner, abstraction: 'unifiedAccount' }), approvals.isUnified),
  };
}
