/*
 * Sends signed transactions to the sandbox's Base node over JSON-RPC and checks both its answers
 * and the ledger behind it. Each test starts with a fresh sandbox in which one account holds 10^16
 * wei and 100 units of USDC. Transactions vary one valid transfer, so a refusal can be traced to
 * the one thing that was changed. Blocks and the fate of transactions are steered directly on the
 * sandbox, not through the node.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import {
  encodeFunctionData,
  erc20Abi,
  type Hex,
  numberToHex,
  serializeTransaction,
  type TransactionSerializableEIP1559,
} from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { parseTransaction } from 'viem/utils';
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { holdBlocks, steerTransactions } from '../../world/chains/evm/chain.ts';
import { NETWORKS } from '../../world/chains/evm/networks.ts';
import { balanceOf, mint } from '../../world/chains/ledger.ts';
import { tokenBySymbol } from '../../world/chains/tokens.ts';

/**
 * The key is fixed, so the address and the signatures are the same in every run.
 */
const account = privateKeyToAccount(`0x${'42'.repeat(32)}`);
const FRIEND: Hex = `0x${'11'.repeat(20)}`;
const USDC = tokenBySymbol('base', 'USDC').asset as Hex;
const GWEI = 10n ** 9n;

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
  mint(sandbox, 'base', account.address, 'native', 10n ** 16n);
  mint(sandbox, 'base', account.address, USDC, 100n);
});
afterEach(() => sandbox.disconnect());

async function ask(
  method: string,
  ...params: unknown[]
): Promise<{ result?: Hex; error?: { message: string } }> {
  const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method, params });
  return (await fetch('http://localhost:8787/rpc/base', { method: 'POST', body })).json();
}

/**
 * At most this costs 21000 gas at 1 gwei, or 2.1 × 10^13 wei, and the 1 wei it sends, which the
 * account can easily pay.
 */
const usual: TransactionSerializableEIP1559 = {
  type: 'eip1559',
  chainId: 8453,
  nonce: 0,
  to: FRIEND,
  value: 1n,
  gas: 21_000n,
  maxFeePerGas: GWEI,
  maxPriorityFeePerGas: GWEI / 1000n,
};
const sign = (change: Partial<TransactionSerializableEIP1559>) =>
  account.signTransaction({ ...usual, ...change });

/** The same signature in its other form, which chains no longer take. */
async function withHighS(): Promise<Hex> {
  // The v is left out so that only the flipped parity below describes the signature.
  const { r, s, yParity, v: _v, ...unsigned } = parseTransaction(await sign({}));
  // If s fits a message, so does the curve's order minus s, once the parity is flipped as well.
  // The signer recovered is the same, so only a check of s itself can refuse it.
  const high = secp256k1.Point.Fn.ORDER - BigInt(s ?? 0);
  const signature = { r: r ?? '0x', s: numberToHex(high, { size: 32 }), yParity: yParity === 0 ? 1 : 0 };
  return serializeTransaction(unsigned as TransactionSerializableEIP1559, signature);
}

// The values sit right at the limits: 20999 gas is one short of a plain transfer, and sending
// 10^16 wei leaves nothing for the gas.
test.each<[string, () => Promise<Hex>, string]>([
  ['another chain', () => sign({ chainId: 56 }), 'invalid chain id for signer'],
  ['a high s', withHighS, 'invalid transaction v, r, s values'],
  ['a gap before its nonce', () => sign({ nonce: 1 }), 'nonce too high'],
  ['too little gas', () => sign({ gas: 20_999n }), 'intrinsic gas too low'],
  [
    'a price below the network’s',
    () => sign({ maxFeePerGas: 9n, maxPriorityFeePerGas: 1n }),
    'less than block base fee',
  ],
  [
    'more money than there is',
    () => sign({ value: 10n ** 16n }),
    'insufficient funds for gas * price + value',
  ],
  ['damage', async () => '0x02c0', 'could not be decoded'],
])('a transaction with %s is refused', async (_, make, message) => {
  const { error } = await ask('eth_sendRawTransaction', await make());
  expect(error?.message).toContain(message);
  // A refused transaction costs nothing, not even gas.
  expect(balanceOf(sandbox, 'base', account.address)).toBe(10n ** 16n);
});

test('what waits for a block is spent already', async () => {
  holdBlocks(sandbox, NETWORKS.base, true);
  // Two of these come to 1.2 × 10^16 wei, more than the account has, though either alone could be
  // paid. The second is refused because the first counts before any block holds it.
  const half = 6n * 10n ** 15n;
  await ask('eth_sendRawTransaction', await sign({ value: half }));
  const { error } = await ask('eth_sendRawTransaction', await sign({ value: half, nonce: 1 }));
  expect(error?.message).toContain('insufficient funds for gas * price + value');
  holdBlocks(sandbox, NETWORKS.base, false);
  expect(balanceOf(sandbox, 'base', FRIEND)).toBe(half);
});

test("one person's transactions can wait for a block, or be undone by it", async () => {
  steerTransactions(sandbox, account.address, 'waits');
  const { result: hash } = await ask('eth_sendRawTransaction', await sign({}));
  await ask('eth_sendRawTransaction', await sign({ nonce: 1 }));
  expect((await ask('eth_getTransactionReceipt', hash)).result).toBeNull();
  // The change reaches transactions that wait already: the first now has a receipt with status 0,
  // and its money never arrives.
  steerTransactions(sandbox, account.address, 'reverts');
  expect((await ask('eth_getTransactionReceipt', hash)).result).toMatchObject({ status: '0x0' });
  expect(balanceOf(sandbox, 'base', FRIEND)).toBe(0n);
  steerTransactions(sandbox, account.address);
  // The nonce is 2 because both undone transactions have used up theirs.
  await ask('eth_sendRawTransaction', await sign({ nonce: 2 }));
  expect(balanceOf(sandbox, 'base', FRIEND)).toBe(1n);
});

test('a transaction counts once, and one that is undone costs its gas only', async () => {
  const raw = await sign({});
  const { result: hash } = await ask('eth_sendRawTransaction', raw);
  // The same bytes again are known by their hash. Another transaction with the used nonce 0 is a
  // different one, and fails on the nonce instead.
  expect((await ask('eth_sendRawTransaction', raw)).error?.message).toBe('already known');
  expect((await ask('eth_sendRawTransaction', await sign({ value: 2n }))).error?.message).toContain(
    'nonce too low',
  );
  // 0x5208 is 21000, the gas of a plain transfer.
  expect((await ask('eth_getTransactionReceipt', hash)).result).toMatchObject({
    status: '0x1',
    gasUsed: '0x5208',
  });
  expect(balanceOf(sandbox, 'base', FRIEND)).toBe(1n);

  // One unit more than the 100 the account holds, so the token refuses the transfer.
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [FRIEND, 101n] });
  const call = { from: account.address, to: USDC, data };
  expect((await ask('eth_estimateGas', call)).error?.message).toContain('transfer amount exceeds balance');
  // The gas is given outright, as an estimate fails for this call. The node takes the transaction
  // nonetheless, and the failure shows only in the receipt, with no logs and the tokens still in
  // place.
  const { result: undone } = await ask(
    'eth_sendRawTransaction',
    await sign({ nonce: 1, to: USDC, value: 0n, gas: 100_000n, data }),
  );
  expect((await ask('eth_getTransactionReceipt', undone)).result).toMatchObject({ status: '0x0', logs: [] });
  expect(balanceOf(sandbox, 'base', account.address, USDC)).toBe(100n);
});
