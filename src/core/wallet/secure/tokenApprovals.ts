import { isEvmAddress } from '@/core/chains/evm/address';
import { onlyApproval } from '@/core/chains/evm/callReviews';
import { isEvmCompatibleChain, isWalletOnlyEvmChain } from '@/core/chains/walletOnlyChains';
import { isRecord } from '@/core/records';
import { APP_CHAIN } from '@/core/sdk/chains';
import { noteOwner } from '@/core/session/owner';
import type { SignerContext } from '../signing/evmAccount';
import { toBaseUnits } from './enteredAmount';
import { type FailureRecord, notSent, securityFailure } from './failureRecord';
import { NO_SDK, secureCoreService } from './secureCoreService';
import { sendEvmTransaction } from './sends/sendEvm';
import { sendPolygonTransaction } from './sends/sendPaidEvm';
import type { TransferToken } from './transferRecords';

/** An approval that an outside provider has prepared. Nothing in it is trusted. */
interface ProviderApproval {
  to: string;
  data: string;
  value?: string | null;
  gasLimit?: string | null;
  gasPrice?: string | null;
  maxFeePerGas?: string | null;
  maxPriorityFeePerGas?: string | null;
  chainId?: number | null;
}

/** There is no hash for a native coin, which needs no approval. */
type ApprovalResult = { success: true; txHash?: string } | FailureRecord;

const CONTEXT: SignerContext = { reason: 'transaction' };
const UNLIMITED = 2n ** 256n - 1n;
const PROVIDER_CHAINS: Readonly<Partial<Record<string, number>>> = { bsc: 56, base: 8453, robinhood: 4663 };

/** What the person has looked at: how much of a token, in base units, may be taken. */
interface ReviewedAllowance {
  token: string;
  amountRaw: bigint;
}

/** Sends approvals one after another, each once the one before is confirmed. */
export async function executeEvmProviderApproval(
  chain: string,
  approvals: readonly ProviderApproval[],
  { token, amountRaw }: ReviewedAllowance,
): Promise<ApprovalResult> {
  const sdk = secureCoreService.getSDK();
  if (!sdk) return notSent(NO_SDK);
  const chainId = PROVIDER_CHAINS[chain];
  if (!chainId || !Array.isArray(approvals) || approvals.length === 0) {
    return notSent('Invalid provider approval request');
  }
  // All of them are looked at before the first is sent: half a list helps nobody.
  if (!approvals.every((approval) => isProviderApproval(approval, chainId))) {
    return notSent('Invalid provider approval transaction');
  }
  const owner = noteOwner();
  const review = onlyApproval(token, null, amountRaw);
  let txHash: string | undefined;
  try {
    for (const { to, data, value } of approvals) await review.pass({ to, data, value, chainId });
    for (const { to, data, value, gasLimit: gas, ...fees } of approvals) {
      const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = fees;
      owner.assertCurrent();
      txHash = await sendEvmTransaction({
        sdk,
        chain,
        payload: {
          to,
          data,
          value: value ?? '0',
          gas,
          gasPrice,
          maxFeePerGas,
          maxPriorityFeePerGas,
          chainId,
        },
        review,
        gaslessTxType: 'approval',
        confirmations: 1,
        context: CONTEXT,
      });
    }
    return { success: true, txHash };
  } catch (error) {
    const failure = securityFailure(error);
    return txHash ? { txHash, ...failure, broadcast: true } : failure;
  }
}

const isProviderApproval = (approval: ProviderApproval, chainId: number): boolean =>
  isRecord(approval) &&
  isEvmAddress(approval.to) &&
  /^0x([\da-f]{2})+$/i.test(approval.data) &&
  /^(0|[1-9]\d*)$/.test(approval.value ?? '0') &&
  (approval.chainId ?? chainId) === chainId;

/** Lets a spender take a token: as much as is named, nothing for 0, or anything when no amount is named. */
export async function executeEvmTokenApproval(
  token: TransferToken | null | undefined,
  amount?: number | null,
  spender?: string | null,
  amountRaw?: bigint | null,
): Promise<ApprovalResult> {
  const sdk = secureCoreService.getSDK();
  if (!sdk) return notSent(NO_SDK);
  const chain = token?.chainID;
  if (!token?.address || !chain || !isEvmCompatibleChain(chain) || isWalletOnlyEvmChain(chain)) {
    return notSent('Invalid EVM token for approval');
  }
  if (secureCoreService.isNativeEvmToken(token)) return { success: true };
  const owner = noteOwner();
  try {
    const service = secureCoreService.getEvmService(chain);
    const findDecimals = async () => token.decimals ?? (await service.resolveDecimals(token.address));
    const allowance = amountRaw ?? (await owner.settle(readAllowance(amount, findDecimals)));
    const { to, data } = await owner.settle(
      service.getApproveData(token.address, String(allowance), spender),
    );
    const call = {
      payload: { to, data, value: '0' },
      review: onlyApproval(token.address, spender, allowance),
    };
    const txHash = await (chain === APP_CHAIN.POLYGON
      ? sendPolygonTransaction({ sdk, ...call, context: CONTEXT })
      : sendEvmTransaction({ sdk, chain, ...call, gaslessTxType: 'approval', context: CONTEXT }));
    return { success: true, txHash };
  } catch (error) {
    return securityFailure(error);
  }
}

async function readAllowance(
  amount: number | null | undefined,
  findDecimals: () => Promise<number>,
): Promise<bigint> {
  if (amount === undefined || amount === null) return UNLIMITED;
  return amount === 0 ? 0n : toBaseUnits(amount, await findDecimals());
}
