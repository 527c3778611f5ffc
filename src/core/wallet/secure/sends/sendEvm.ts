import type { EvmTransactionRequest } from '@/core/chains/evm/EvmChainService';
import { type GaslessTxType, isGaslessEnabled } from '@/core/chains/sponsorship/gasless';
import {
  canSafelyFallbackFromGasless,
  getPendingGaslessTxHash,
} from '@/core/chains/sponsorship/gaslessErrors';
import {
  executeGaslessTokenSend,
  executeGaslessTransaction,
  type GaslessFeeTreatment,
} from '@/core/chains/sponsorship/gaslessExecution';
import { noteSponsoredOwner } from '@/core/chains/sponsorship/intents';
import { decimalAmountToBaseUnits } from '@/core/chains/sponsorship/sponsoredCalls';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import type { SignerContext } from '../../signing/evmAccount';
import { getSponsoredEvmService, type SponsoredEvmService } from '../evmServices';
import { openWallet } from './openWallet';

/** Sends a call on a chain where the backend may pay for it; gives the transaction's hash. */
export async function sendEvmTransaction({
  sdk,
  chain,
  payload,
  gaslessTxType,
  confirmations,
}: {
  sdk: NuvraSDK;
  chain: string;
  payload: EvmTransactionRequest;
  gaslessTxType?: GaslessTxType;
  /** 0 does not wait for the transaction; one block unless given. */
  confirmations?: number;
  context?: SignerContext;
}): Promise<string> {
  const service = getSponsoredEvmService(chain);
  await openWallet('evm');
  const pay = async () => (await service.sendTransaction(null, payload, confirmations)).hash;
  if (!isGaslessEnabled(chain)) return pay();
  const sponsor = () => executeGaslessTransaction(sdk, chain, payload, gaslessTxType);
  return sponsoredElsePaid({ service, sponsor, pay, confirmations });
}

/** Sends coins, or tokens of which the backend may pay the sending; gives the transaction's hash. */
export async function sendEvmAsset({
  sdk,
  chain,
  recipient,
  amount,
  tokenAddress,
  decimals,
  gaslessFeeTreatment,
}: {
  sdk: NuvraSDK;
  chain: string;
  recipient: string;
  /** Whole coins or tokens. */
  amount: string | number;
  /** Undefined for the chain's coin. An empty one is an incomplete record, and never means the coin. */
  tokenAddress?: string;
  /** Asked of the token's contract when nobody knows them. */
  decimals?: number;
  gaslessFeeTreatment?: GaslessFeeTreatment;
  context?: SignerContext;
}): Promise<string> {
  const service = getSponsoredEvmService(chain);
  await openWallet('evm');
  if (tokenAddress === undefined) {
    return 'sendBNB' in service
      ? service.sendBNB('', recipient, amount)
      : service.sendNative('', recipient, amount);
  }
  const pay = () => service.sendToken('', recipient, amount, tokenAddress);
  if (!isGaslessEnabled(chain)) return pay();
  const owner = noteSponsoredOwner();
  // A transfer at an address without a contract succeeds, and moves nothing. Without the node the sponsor has to know.
  const isContract = service.getProvider().hasCode(tokenAddress);
  if (!(await owner.settle(isContract.catch(() => true)))) throw new Error('Invalid token contract address');
  const places = decimals ?? (await owner.settle(service.resolveDecimals(tokenAddress)));
  const units = decimalAmountToBaseUnits(amount, places);
  const sponsor = () =>
    executeGaslessTokenSend(sdk, chain, recipient, tokenAddress, units, gaslessFeeTreatment);
  return sponsoredElsePaid({ service, sponsor, pay });
}

/** Lets the person pay only when the sponsored transaction has surely not been sent, nor ever will be. */
async function sponsoredElsePaid({
  service,
  sponsor,
  pay,
  confirmations = 1,
}: {
  service: SponsoredEvmService;
  sponsor: () => Promise<string>;
  pay: () => Promise<string>;
  confirmations?: number;
}): Promise<string> {
  const owner = noteSponsoredOwner();
  try {
    return await sponsor();
  } catch (error) {
    const pending = getPendingGaslessTxHash(error);
    if (pending) {
      const confirmed = service.confirmTransaction(pending, Math.max(1, confirmations)).catch(() => false);
      if (await confirmed) return pending;
    }
    if (!canSafelyFallbackFromGasless(error)) throw error;
  }
  owner.assertCurrent();
  return pay();
}
