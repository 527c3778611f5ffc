import { decodeFunctionData, encodeFunctionResult, parseAbi } from 'viem';
import { assetPrice } from '../../tokens/assets.ts';
import { tokenBySymbol } from '../tokens.ts';
import { type Contract, Revert } from './contracts.ts';

export const BSC_SWAP_ROUTER = '0x10ed43c718714eb63d5aa57b78b54704e256024e';
const WBNB = '0xbb4cdb9cbd36b01bd1cbaebf2de08d9173bc095c';

const ABI = parseAbi(['function getAmountsOut(uint256 amountIn, address[] path) view returns (uint256[])']);

/** BNB Chain's swap router, as far as it tells what BNB is worth in USDT. Both have 18 decimals. */
export const bscSwapRouter: Contract = ({ sandbox, data }) => {
  const [amountIn, path] = decodeFunctionData({ abi: ABI, data }).args;
  if (path.join().toLowerCase() !== `${WBNB},${tokenBySymbol('bsc', 'USDT').asset}`) {
    throw new Revert('INVALID_PATH');
  }
  const microDollars = BigInt(Math.round(assetPrice('BNB', sandbox.now()) * 1e6));
  return encodeFunctionResult({ abi: ABI, result: [amountIn, (amountIn * microDollars) / 1_000_000n] });
};
