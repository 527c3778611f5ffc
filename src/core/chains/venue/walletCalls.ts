import { encodeApprove, encodeTransfer, readAllowance } from '../evm/abi';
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

interface Conversion {
  /** The wallet that pays the one token and gets the other. */
  wallet: string;
  /** What it pays. */
  token: string;
  amount: bigint;
}

/**
 * A call of the contract that turns one kind of cash into the other. It takes what the wallet has approved for it, and no other step
 * approves that: where it is too little, the approval comes first.
 */
export async function withAllowance(
  call: VenueWalletCall,
  { wallet, token, amount }: Conversion,
): Promise<VenueWalletCall[]> {
  const { polygonService } = await import('../evm/PolygonService');
  const node = polygonService.getOwnNode();
  // Approved once more than needed, it does no harm.
  const allowed = await readAllowance(node, wallet, token, call.to).catch(() => 0n);
  if (allowed >= amount) return [call];
  return [{ to: token, data: await encodeApprove(call.to, amount), value: '0' }, call];
}

/** Turns venue cash into USDC.e and sends that on, all in one transaction. */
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
  const { PUSD: token, COLLATERAL_OFFRAMP } = POLYMARKET_CONTRACTS;
  const call = { to: COLLATERAL_OFFRAMP, data: unwrap, value: '0' };
  return [
    ...(await withAllowance(call, { wallet: proxyAddress, token, amount })),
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
