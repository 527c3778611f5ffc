import type { Hex } from 'viem';
import { isRecord, type UnknownRecord } from '../../../src/core/records.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import {
  blockHash,
  blockNumber,
  findTransaction,
  isMined,
  logsBetween,
  type MinedTransaction,
  mine,
  nonceOf,
  simulate,
  submit,
} from '../../world/chains/evm/chain.ts';
import { contractAt } from '../../world/chains/evm/contractAt.ts';
import { delegationOf, type Message } from '../../world/chains/evm/contracts.ts';
import { isEvmChainName, NETWORKS, type Network } from '../../world/chains/evm/networks.ts';
import { decodeTransaction, NodeRefusal, type Transaction } from '../../world/chains/evm/transactions.ts';
import { chainNow, readFromBehind } from '../../world/chains/lag.ts';
import { balanceOf } from '../../world/chains/ledger.ts';
import { isOwnNodeBehind, rpcEndpoints } from '../../world/chains/rpcEndpoints.ts';
import { hasHabit } from '../../world/money/habits.ts';
import { payDueRedemptions } from '../../world/venue/redemptions.ts';
import { openTraderWallet } from '../../world/venue/traderWallets.ts';
import { failingReadLevers, refuseFailingRead } from './failingReads.ts';
import { answerAsNode, sharedNodes } from './sharedNodes.ts';
import { transactionLevers } from './transactionLevers.ts';

/** The nodes of all EVM chains, at "/rpc/<chain>". */
export function evmNodes(sandbox: Sandbox): void {
  failingReadLevers(sandbox);
  transactionLevers(sandbox);
  for (const name of Object.keys(NETWORKS)) rpcEndpoints(sandbox)[name] = [`/rpc/${name}`];
  sandbox.onTick(250, () => {
    for (const network of Object.values(NETWORKS)) mine(sandbox, network);
  });
  sandbox.app.post('/rpc/:chain', async (c, next) => {
    const name = c.req.param('chain');
    if (!isEvmChainName(name)) return next();
    mine(sandbox, NETWORKS[name]);
    payDueRedemptions(sandbox);
    const isOwn = new URL(c.req.url).search === '' && sharedNodes(sandbox).areInUse;
    const behindMs = isOwn && isOwnNodeBehind(sandbox, name) && !tookLast(sandbox).has(name) ? BEHIND_MS : 0;
    return answerAsNode(sandbox, c, (request) => {
      const isSent = isRecord(request) && request.method === 'eth_sendRawTransaction';
      if (isSent) tookLast(sandbox)[isOwn ? 'add' : 'delete'](name);
      const answer = () => answerRequest(sandbox, NETWORKS[name], request);
      return behindMs > 0 && !isSent ? readFromBehind(sandbox, behindMs, answer) : answer();
    });
  });
}

/** Some blocks. */
const BEHIND_MS = 6000;
/** The chains whose last transaction was handed to the node that builds name. It knows of that. */
const tookLast = defineState(() => new Set<string>());

function answerRequest(sandbox: Sandbox, network: Network, request: unknown): UnknownRecord {
  const { id = null, method, params } = isRecord(request) ? request : {};
  try {
    const answer = methods[String(method)];
    if (!answer) throw new NodeRefusal(`the method ${method} does not exist/is not available`, -32601);
    refuseFailingRead(sandbox, method, params);
    return { jsonrpc: '2.0', id, result: answer(sandbox, network, Array.isArray(params) ? params : []) };
  } catch (error) {
    if (!(error instanceof NodeRefusal)) throw error;
    const { code, message, data } = error;
    return { jsonrpc: '2.0', id, error: { code, message, ...(data && { data }) } };
  }
}

const hex = (value: bigint | number): Hex => `0x${value.toString(16)}`;

const methods: Record<string, (sandbox: Sandbox, network: Network, params: unknown[]) => unknown> = {
  eth_chainId: (_, { chainId }) => hex(chainId),
  net_version: (_, { chainId }) => String(chainId),
  eth_blockNumber: (sandbox, network) => hex(blockNumber(sandbox, network)),
  eth_gasPrice: (_, { baseFee, priorityFee }) => hex(baseFee + priorityFee),
  eth_maxPriorityFeePerGas: (_, { priorityFee }) => hex(priorityFee),
  eth_getBlockByNumber: (sandbox, network, [tag]) => {
    const latest = blockNumber(sandbox, network);
    const number = /^0x/.test(String(tag)) ? Number(tag) : latest;
    if (number > latest) return null;
    return {
      number: hex(number),
      hash: blockHash(network, number),
      parentHash: blockHash(network, number - 1),
      timestamp: hex(Math.floor((chainNow(sandbox) - (latest - number) * network.blockTime) / 1000)),
      baseFeePerGas: hex(network.baseFee),
      gasLimit: hex(30_000_000),
      transactions: [],
    };
  },
  eth_getBalance: (sandbox, { name }, [address]) => hex(balanceOf(sandbox, name, readAddress(address))),
  eth_getCode: (sandbox, { name }, [address]) => {
    openTraderWallet(sandbox, readAddress(address));
    const delegation = delegationOf(sandbox, name, readAddress(address));
    if (delegation) return `0xef0100${delegation.slice(2)}`;
    return contractAt(sandbox, name, readAddress(address)) ? '0x60806040' : '0x';
  },
  eth_getTransactionCount: (sandbox, network, [address, block]) =>
    hex(nonceOf(sandbox, network, readAddress(address), block === 'pending')),
  eth_call: (sandbox, network, [call]) => simulate(sandbox, network, readCall(call)).data,
  eth_estimateGas: (sandbox, network, [call]) => hex(simulate(sandbox, network, readCall(call)).gas),
  eth_sendRawTransaction: (sandbox, network, [raw]) => {
    if (typeof raw !== 'string' || !/^0x([0-9a-f]{2})+$/i.test(raw)) {
      throw new NodeRefusal('invalid argument 0: hex string expected', -32602);
    }
    return submit(sandbox, network, raw as Hex, latenessOf(sandbox, network, raw as Hex));
  },
  eth_getTransactionByHash: (sandbox, network, [hash]) => {
    const found = findTransaction(sandbox, network, String(hash));
    return found ? describeTransaction(network, found) : null;
  },
  eth_getTransactionReceipt: (sandbox, network, [hash]) => {
    const found = findTransaction(sandbox, network, String(hash));
    return found && isMined(found) ? describeReceipt(network, found) : null;
  },
  eth_getLogs: (sandbox, network, [filter]) => {
    const { address, topics, fromBlock, toBlock } = isRecord(filter) ? filter : {};
    const latest = blockNumber(sandbox, network);
    const [from, to] = [fromBlock, toBlock].map((tag) => (/^0x/.test(String(tag)) ? Number(tag) : latest));
    if (from === undefined || to === undefined || from > to || to > latest) {
      throw new NodeRefusal('invalid block range params', -32602);
    }
    const most = hasHabit(sandbox, 'node-lists-few-blocks', network.name) ? FEWEST_BLOCKS : MOST_BLOCKS;
    if (to - from >= most) throw new NodeRefusal(`eth_getLogs is limited to a ${most} range`, -32614);
    const wanted = (Array.isArray(topics) ? topics : []).map((topic) => topic && String(topic).toLowerCase());
    return logsBetween(sandbox, network, from, to)
      .filter(({ log }) => log.address.toLowerCase() === String(address).toLowerCase())
      .filter(({ log }) => wanted.every((topic, at) => !topic || log.topics[at]?.toLowerCase() === topic))
      .map(({ mined, log, index }) => describeLog(network, mined, log, index));
  },
};

const APPROVE = '0x095ea7b3';

/** A busy network takes its time, with approvals above all: whoever waits for one has to be patient. */
function latenessOf(sandbox: Sandbox, network: Network, raw: Hex): number {
  const { to, data } = decodeTransaction(network, raw);
  const mayBeLate = sharedNodes(sandbox).areInUse && data.startsWith(APPROVE);
  return mayBeLate && hasHabit(sandbox, 'approval-mined-late', `${network.name} ${to} ${data}`) ? 40_000 : 0;
}

/** Nobody is let through all of a chain at once. How much it may be hangs on the plan that was paid for. */
const MOST_BLOCKS = 10_000;
const FEWEST_BLOCKS = 5;

function readAddress(value: unknown): string {
  if (typeof value === 'string' && /^0x[0-9a-f]{40}$/i.test(value)) return value;
  throw new NodeRefusal('invalid argument 0: not an address', -32602);
}

function readCall(call: unknown): Message {
  const { from, to, value, data, input } = isRecord(call) ? call : {};
  const calldata = data ?? input ?? '0x';
  if (!/^0x([0-9a-f]{2})*$/i.test(String(calldata))) {
    throw new NodeRefusal('invalid argument 0: data is not hex', -32602);
  }
  return {
    from: from === undefined ? '0x0000000000000000000000000000000000000000' : readAddress(from),
    to: readAddress(to),
    value: BigInt(String(value ?? 0)),
    data: String(calldata) as Hex,
  };
}

const types = { legacy: '0x0', eip2930: '0x1', eip1559: '0x2', eip7702: '0x4' };

function describeTransaction(network: Network, found: Transaction | MinedTransaction): UnknownRecord {
  const block = isMined(found) ? found.blockNumber : undefined;
  return {
    hash: found.hash,
    type: types[found.type],
    chainId: hex(network.chainId),
    from: found.from.toLowerCase(),
    to: found.to.toLowerCase(),
    nonce: hex(found.nonce),
    value: hex(found.value),
    input: found.data,
    gas: hex(found.gasLimit),
    gasPrice: hex(isMined(found) ? found.gasPrice : found.maxFee),
    blockNumber: block === undefined ? null : hex(block),
    blockHash: block === undefined ? null : blockHash(network, block),
    transactionIndex: block === undefined ? null : '0x0',
  };
}

const placeOf = (network: Network, mined: MinedTransaction) => ({
  blockNumber: hex(mined.blockNumber),
  blockHash: blockHash(network, mined.blockNumber),
  transactionHash: mined.hash,
  transactionIndex: '0x0',
});

const describeLog = (
  network: Network,
  mined: MinedTransaction,
  log: MinedTransaction['logs'][number],
  index: number,
): UnknownRecord => ({
  ...log,
  ...placeOf(network, mined),
  address: log.address.toLowerCase(),
  logIndex: hex(index),
  removed: false,
});

function describeReceipt(network: Network, mined: MinedTransaction): UnknownRecord {
  return {
    ...placeOf(network, mined),
    type: types[mined.type],
    status: hex(mined.status),
    from: mined.from.toLowerCase(),
    to: mined.to.toLowerCase(),
    contractAddress: null,
    gasUsed: hex(mined.gasUsed),
    cumulativeGasUsed: hex(mined.gasUsed),
    effectiveGasPrice: hex(mined.gasPrice),
    logs: mined.logs.map((log, index) => describeLog(network, mined, log, index)),
  };
}
