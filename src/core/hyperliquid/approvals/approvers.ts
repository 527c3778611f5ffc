import { t } from '@/core/markets/translate';
import { readText } from '@/core/records';
import type { WorkOwner } from '@/core/session/owner';
import { signTypedDataWithMPC, type TypedDataTypes } from '@/core/wallet/signing/signWithMPC';
import { loadClients } from '../loadClients';
import { guardSigner, noteSignerFor, type TypedDataSigner } from '../secure/signerGuard';
import { verifyAgentApproval } from './accountStatus';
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
    const stamped = { ...fields, nonce: Date.now() };
    const signature = await work.settle(
      signTypedDataWithMPC({
        domain: getHyperliquidSigningDomain(),
        types,
        primaryType: Object.keys(types)[0],
        message: build(stamped),
        chain: 'evm',
      }),
    );
    return { ...stamped, signature };
  }

  async function expectOk(answer: Promise<HyperliquidExchangeResponse>, otherwise: string): Promise<void> {
    const { status, error, response } = await work.settle(answer);
    if (status !== 'ok') throw new Error(readText(error) ?? readText(response) ?? otherwise);
  }

  return {
    owner,
    work,
    async approveAgent(agent) {
      const signed = await sign(ApproveAgentTypes, buildApproveAgentMessage, agent);
      const answer = postApproveAgent(signed).catch(async (error) => {
        // Only the answer may have been lost. The new agent has then already taken the place of the old one.
        const { needsReapproval } = await verifyAgentApproval(owner, agent.agentAddress);
        if (needsReapproval) throw error;
        return { status: 'ok' };
      });
      await expectOk(answer, t('hyperliquid.agent.notApproved', 'Failed to approve agent on Hyperliquid'));
    },
    async approveBuilderFee() {
      const signed = await sign(
        ApproveBuilderFeeTypes,
        buildApproveBuilderFeeMessage,
        await builderApproval(work),
      );
      await expectOk(postApproveBuilderFee(signed), builderFeeFailed());
    },
    async enableDexAbstraction() {
      const fields = { user: owner, enabled: true };
      const signed = await sign(UserDexAbstractionTypes, buildUserDexAbstractionMessage, fields);
      await expectOk(postUserDexAbstraction(signed), dexAbstractionFailed());
    },
    async unifyAccount() {
      const fields = { user: owner, abstraction: 'unifiedAccount' };
      const signed = await sign(UserSetAbstractionTypes, buildUserSetAbstractionMessage, fields);
      await expectOk(postUserSetAbstraction(signed), 'Failed to enable the unified account');
    },
  };
}

/** For a wallet that signs on the device: the exchange's library forms and posts its actions. */
export async function localApprover(owner: string, wallet: TypedDataSigner): Promise<Approver> {
  const work = noteSignerFor(owner);
  const client = (await work.settle(loadClients())).createExchangeClient(guardSigner(wallet, work));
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
