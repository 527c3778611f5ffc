import { encodeTransfer } from '../evm/abi';
import { isEvmAddress } from '../evm/address';
import { POLYMARKET_CONTRACTS } from './polymarket';

/** A call that the person's wallet on the venue makes. */
export interface VenueWalletCall {
  to: string;
  data: string;
  value: string;
}

type RawAmount = string | number | bigint;

export async function buildPusdTransfer(recipient: string, amountRaw: RawAmount): Promise<VenueWalletCall> {
  const amount = readAmount(amountRaw);
  if (!amount) throw new Error('Invalid pUSD transfer amount');
  return { to: POLYMARKET_CONTRACTS.PUSD, data: await encodeTransferTo(recipient, amount), value: '0' };
}

/** Turns venue cash into USDC.e and sends that on, both in one transaction. */
export async function buildPusdUnwrapAndUsdceTransferTransactions({
  proxyAddress,
  recipientAddress,
  amountRaw,
}: {
  proxyAddress: string;
  recipientAddress: string;
  amountRaw: RawAmount;
}): Promise<VenueWalletCall[]> {
  const amount = readAmount(amountRaw);
  if (!amount) throw new Error('Invalid pUSD unwrap amount');
  const { encodeFunctionData, parseAbi } = await import('viem/utils');
  const unwrap = encodeFunctionData({
    abi: parseAbi(['function unwrap(address asset, address to, uint256 amount)']),
    functionName: 'unwrap',
    args: [POLYMARKET_CONTRACTS.USDCE, proxyAddress as `0x${string}`, amount],
  });
  return [
    { to: POLYMARKET_CONTRACTS.COLLATERAL_OFFRAMP, data: unwrap, value: '0' },
    { to: POLYMARKET_CONTRACTS.USDCE, data: await encodeTransferTo(recipientAddress, amount), value: '0' },
  ];
}

async function encodeTransferTo(recipient: string, amount: bigint): Promise<string> {
  if (!isEvmAddress(recipient)) throw new Error('Invalid recipient address');
  return encodeTransfer(recipient, amount);
}

/** Base units above zero, or undefined. */
function readAmount(amount: RawAmount): bigint | undefined {
  const text = String(amount).trim();
  return /^\d*[1-9]\d*$/.test(text) ? BigInt(text) : undefined;
}
