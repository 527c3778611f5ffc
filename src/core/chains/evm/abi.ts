/*
 * Encodes the token calls that a wallet signs and reads balances, allowances and decimals from a
 * node. A single read encodes its question, sends it through ask, which refuses an empty answer,
 * and decodes what comes back. askTogether packs questions that are already encoded into one
 * aggregate3 call and takes one number from each part. readBalances tries that way first and falls
 * back on separate requests. The encoders send nothing: they only return call data.
 */
import type { Abi, Hex } from 'viem';
import { EvmNodeError, type EvmProvider } from './EvmProvider';

/** The contract calls that wallets make. The ABI library is loaded with the first of them. */
const loadAbi = () => import('viem/utils');

/** Checksums have been checked by now; the library would refuse addresses in capital letters. */
const plain = (address: string) => address.toLowerCase() as Hex;

/**
 * Pieces that are spread into the entries below. They are const because viem infers argument and
 * result types from the literals: uint256 becomes bigint, and a widened string would lose that
 * check.
 */
const uint = { type: 'uint256' } as const;
const address = { type: 'address' } as const;
const view = { type: 'function', stateMutability: 'view' } as const;
const write = { type: 'function', stateMutability: 'nonpayable' } as const;

const ERC20_ABI = [
  { ...view, name: 'balanceOf', inputs: [{ ...address, name: 'owner' }], outputs: [uint] },
  { ...view, name: 'symbol', inputs: [], outputs: [{ type: 'string' }] },
  { ...view, name: 'decimals', inputs: [], outputs: [{ type: 'uint8' }] },
  {
    ...view,
    name: 'allowance',
    inputs: [
      { ...address, name: 'owner' },
      { ...address, name: 'spender' },
    ],
    outputs: [uint],
  },
  {
    ...write,
    name: 'transfer',
    inputs: [
      { ...address, name: 'to' },
      { ...uint, name: 'amount' },
    ],
    outputs: [{ type: 'bool' }],
  },
  {
    ...write,
    name: 'approve',
    inputs: [
      { ...address, name: 'spender' },
      { ...uint, name: 'amount' },
    ],
    outputs: [{ type: 'bool' }],
  },
] as const satisfies Abi;

/** The batching contract, at the same address on every chain. */
export const MULTICALL3 = '0xcA11bde05977b3631167028862bE2a173976CA11';

/**
 * getEthBalance is a function of the batching contract itself, so the native balance can be asked
 * for in the same batch as the tokens.
 */
const MULTICALL3_ABI = [
  {
    ...view,
    name: 'aggregate3',
    inputs: [
      {
        name: 'calls',
        type: 'tuple[]',
        components: [
          { ...address, name: 'target' },
          { name: 'allowFailure', type: 'bool' },
          { name: 'callData', type: 'bytes' },
        ],
      },
    ],
    outputs: [
      {
        name: 'returnData',
        type: 'tuple[]',
        components: [
          { name: 'success', type: 'bool' },
          { name: 'returnData', type: 'bytes' },
        ],
      },
    ],
  },
  { ...view, name: 'getEthBalance', inputs: [{ ...address, name: 'addr' }], outputs: [uint] },
] as const satisfies Abi;

/**
 * The result is the 4-byte selector and two 32-byte words, recipient and amount, 138 characters
 * with the 0x. readTokenCall accepts exactly this length, so nothing may be appended. The amount
 * is in base units.
 */
export async function encodeTransfer(recipient: string, amount: bigint): Promise<Hex> {
  const { encodeFunctionData } = await loadAbi();
  return encodeFunctionData({ abi: ERC20_ABI, functionName: 'transfer', args: [plain(recipient), amount] });
}

/**
 * Laid out like a transfer, but with the spender in the first word. The amount is the allowance
 * itself, in base units.
 */
export async function encodeApprove(spender: string, amount: bigint): Promise<Hex> {
  const { encodeFunctionData } = await loadAbi();
  return encodeFunctionData({ abi: ERC20_ABI, functionName: 'approve', args: [plain(spender), amount] });
}

/** A node that is behind gives nothing, and so does an address without a contract. */
async function ask(provider: EvmProvider, to: string, data: Hex): Promise<Hex> {
  const answer = await provider.call({ to, data });
  // An empty answer can't be decoded as a number. As an error it stays distinct from a balance of
  // 0, which comes back as a full word of zeros.
  if (answer === '0x') throw new EvmNodeError({}, 200);
  return answer;
}

export async function readTokenBalance(provider: EvmProvider, owner: string, token: string): Promise<bigint> {
  const { decodeFunctionResult, encodeFunctionData } = await loadAbi();
  const data = encodeFunctionData({ abi: ERC20_ABI, functionName: 'balanceOf', args: [plain(owner)] });
  const answer = await ask(provider, token, data);
  return decodeFunctionResult({ abi: ERC20_ABI, functionName: 'balanceOf', data: answer });
}

export async function readAllowance(
  provider: EvmProvider,
  owner: string,
  token: string,
  spender: string,
): Promise<bigint> {
  const { decodeFunctionResult, encodeFunctionData } = await loadAbi();
  // Encoding and decoding share this object, so that the answer is read by the same function that
  // was asked.
  const call = { abi: ERC20_ABI, functionName: 'allowance' } as const;
  const data = encodeFunctionData({ ...call, args: [plain(owner), plain(spender)] });
  return decodeFunctionResult({ ...call, data: await ask(provider, token, data) });
}

/**
 * This balanceOf takes an owner and a token id, unlike the one in ERC20_ABI. With a single
 * function in the list, viem lets the calls below leave out functionName; a second entry would
 * oblige them to name it.
 */
const ERC1155_ABI = [
  { ...view, name: 'balanceOf', inputs: [address, uint], outputs: [uint] },
] as const satisfies Abi;

const ERC1155_TRANSFER_ABI = [
  {
    ...write,
    name: 'safeTransferFrom',
    inputs: [address, address, uint, uint, { type: 'bytes' }],
    outputs: [],
  },
] as const satisfies Abi;

export async function encodeMultiTokenTransfer(
  owner: string,
  recipient: string,
  tokenId: string,
  amount: bigint,
): Promise<Hex> {
  const { encodeFunctionData } = await loadAbi();
  // The arguments go by position: from, to, id, amount, and the extra bytes for the receiver,
  // which are empty here. BigInt reads decimal or 0x text and throws on other words, so a bad id
  // fails before anything is encoded.
  const args = [plain(owner), plain(recipient), BigInt(tokenId), amount, '0x'] as const;
  return encodeFunctionData({ abi: ERC1155_TRANSFER_ABI, args });
}

/** The balance of one of the many tokens that an ERC-1155 contract keeps. */
export async function readMultiTokenBalance(
  provider: EvmProvider,
  owner: string,
  contract: string,
  tokenId: string,
): Promise<bigint> {
  const { decodeFunctionResult, encodeFunctionData } = await loadAbi();
  // Token ids can fill 256 bits, far more than a number holds exactly, so they travel as text and
  // become a bigint only here.
  const data = encodeFunctionData({ abi: ERC1155_ABI, args: [plain(owner), BigInt(tokenId)] });
  return decodeFunctionResult({ abi: ERC1155_ABI, data: await ask(provider, contract, data) });
}

export async function readTokenDecimals(provider: EvmProvider, token: string): Promise<number> {
  const { decodeFunctionResult, encodeFunctionData } = await loadAbi();
  const data = encodeFunctionData({ abi: ERC20_ABI, functionName: 'decimals' });
  const answer = await ask(provider, token, data);
  // viem decodes a uint8 as a number, not as a bigint, hence the return type.
  return decodeFunctionResult({ abi: ERC20_ABI, functionName: 'decimals', data: answer });
}

interface Balances {
  native: bigint;
  /** In the order of the tokens asked for. */
  tokens: bigint[];
}

/** The native balance and those of several tokens. Fails unless all could be read: money that is there is not called gone. */
export async function readBalances(
  provider: EvmProvider,
  owner: string,
  tokens: readonly string[],
): Promise<Balances> {
  // Whatever goes wrong in the batch, be it a chain without the batching contract or one token
  // that fails, leads to the separate requests. Their Promise.all rejects as soon as one of them
  // fails, so a partial list is not returned.
  const batch = await readInOneCall(provider, owner, tokens).catch(() => undefined);
  if (batch) return batch;
  const [native, ...ofTokens] = await Promise.all([
    provider.getBalance(owner),
    ...tokens.map((token) => readTokenBalance(provider, owner, token)),
  ]);
  return { native, tokens: ofTokens };
}

async function readInOneCall(
  provider: EvmProvider,
  owner: string,
  tokens: readonly string[],
): Promise<Balances> {
  const { encodeFunctionData } = await loadAbi();
  const account = plain(owner);
  // The data names the owner and not the token, so one encoding serves for all tokens; only the
  // target differs.
  const ofToken = encodeFunctionData({ abi: ERC20_ABI, functionName: 'balanceOf', args: [account] });
  const ofCoin = encodeFunctionData({
    abi: MULTICALL3_ABI,
    functionName: 'getEthBalance',
    args: [account],
  });
  // The coin is asked for first, so the first number is native and the rest keep the order of the
  // tokens. The 0n satisfies the type: askTogether returns as many numbers as there were
  // questions.
  const [native = 0n, ...ofTokens] = await askTogether(provider, [
    { to: MULTICALL3, data: ofCoin },
    ...tokens.map((token) => ({ to: token, data: ofToken })),
  ]);
  return { native, tokens: ofTokens };
}

/** Several questions in one, each answered by a number. Fails unless all are answered. */
export async function askTogether(
  provider: EvmProvider,
  questions: readonly { to: string; data: string }[],
): Promise<bigint[]> {
  const { decodeFunctionResult, encodeFunctionData } = await loadAbi();
  // With allowFailure, one failing call does not revert the whole batch. Its success flag comes
  // back false instead, and the check below turns that into an error.
  const calls = questions.map(({ to, data }) => ({
    target: plain(to),
    allowFailure: true,
    callData: data as Hex,
  }));
  const data = encodeFunctionData({ abi: MULTICALL3_ABI, functionName: 'aggregate3', args: [calls] });
  const answer = await ask(provider, MULTICALL3, data);
  const results = decodeFunctionResult({ abi: MULTICALL3_ABI, functionName: 'aggregate3', data: answer });
  if (results.length !== calls.length || !results.every(({ success }) => success)) {
    throw new EvmNodeError({}, 200);
  }
  // A 32-byte word is 0x and 64 digits, 66 characters; anything after the first word is dropped.
  // BigInt can't parse a bare 0x, so an empty answer is counted as 0 beforehand.
  return results.map(({ returnData }) => (returnData === '0x' ? 0n : BigInt(returnData.slice(0, 66))));
}
