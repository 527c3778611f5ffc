import { decodeFunctionData, encodeAbiParameters, encodeFunctionResult, type Hex, multicall3Abi } from 'viem';
import { atomically, balanceOf } from '../ledger.ts';
import { type Contract, Revert } from './contracts.ts';

export const MULTICALL3 = '0xca11bde05977b3631167028862be2a173976ca11';

/** Many reads in one call, at the address where every chain has it. */
export const multicall3: Contract = (frame) => {
  const { sandbox, network } = frame;
  const call = (() => {
    try {
      return decodeFunctionData({ abi: multicall3Abi, data: frame.data });
    } catch {
      throw new Revert('');
    }
  })();
  if (call.functionName === 'getEthBalance') {
    const balance = balanceOf(sandbox, network.name, call.args[0]);
    return encodeAbiParameters([{ type: 'uint256' }], [balance]);
  }
  if (call.functionName !== 'aggregate3') throw new Revert('');
  const result = call.args[0].map(({ target, allowFailure, callData }) => {
    try {
      const returnData = atomically(sandbox, () => frame.call({ to: target, value: 0n, data: callData }));
      return { success: true, returnData };
    } catch (error) {
      if (!(error instanceof Revert)) throw error;
      if (!allowFailure) throw new Revert('Multicall3: call failed');
      return { success: false, returnData: error.data satisfies Hex };
    }
  });
  return encodeFunctionResult({ abi: multicall3Abi, functionName: 'aggregate3', result });
};
