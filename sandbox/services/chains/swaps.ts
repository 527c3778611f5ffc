import { encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { backend, bodyOf, digest, type Json, needText, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { simulate } from '../../world/chains/evm/chain.ts';
import { isEvmChainName, NETWORKS } from '../../world/chains/evm/networks.ts';
import { credit, debit, transactionHash } from '../../world/money/holdings.ts';
import { requireCaller } from '../../world/people/people.ts';
import { recordDeed } from '../../world/season/missions.ts';
import { CHAINS, findToken, isChainKey, type ListedToken } from '../../world/tokens/catalogue.ts';
import { exchange } from './chainPlatform.ts';

/** Swaps outside the chain platform. */

interface Swap {
  ownerId: string;
  from: ListedToken;
  to: ListedToken;
  amount: bigint;
  output: bigint;
  hash?: string;
}

const swapState = defineState(() => new Map<string, Swap>());
const ROUTER: Hex = `0x${digest('swap router').slice(0, 40)}`;

export function swaps(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/allowance', (c) => {
      requireCaller(sandbox, c);
      const { ownerAddress, tokenAddress, chainID, amount } = c.req.query();
      const token = findToken(chainID ?? '', tokenAddress);
      if (!ownerAddress || !token)
        throw new Refusal(400, 'INVALID_REQUEST', 'ownerAddress and a known token are required.');
      if (token.is_native)
        return c.json({
          success: true,
          allowance: (2n ** 256n - 1n).toString(),
          spender: null,
          approved: true,
        });
      if (!isEvmChainName(token.chainID)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'Only EVM tokens need an allowance.');
      }
      const network = NETWORKS[token.chainID];
      const ask = encodeFunctionData({
        abi: erc20Abi,
        functionName: 'allowance',
        args: [ownerAddress as Hex, ROUTER],
      });
      const { data: allowed } = simulate(sandbox, network, {
        from: ownerAddress,
        to: token.address,
        value: 0n,
        data: ask,
      });
      const wanted = BigInt(amount ?? 0);
      const approved = BigInt(allowed) >= wanted;
      const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [ROUTER, wanted] });
      const approval = { to: token.address, data, value: '0', chainId: network.chainId };
      return c.json({
        success: true,
        allowance: String(BigInt(allowed)),
        spender: ROUTER,
        approved,
        approval: approved ? null : approval,
        cancel: null,
      });
    });
    routes.post('/getUnifiedSwap', async (c) => {
      const person = requireCaller(sandbox, c);
      const { intentId, swap } = plan(sandbox, person.id, (await bodyOf(c)).swapRequest);
      const tx = {
        to: ROUTER,
        data: `0x${digest(intentId)}`,
        value: '0',
        chainId: CHAINS[swap.from.chainID].relayId,
      };
      return c.json({ success: true, quote: quoteOf(swap), tx: { ...tx, intentId } });
    });
    routes.post('/prepareInstantSwap', async (c) => {
      const person = requireCaller(sandbox, c);
      const { intentId, swap } = plan(sandbox, person.id, (await bodyOf(c)).swapData);
      const transaction = { serializedTransaction: Buffer.from(digest(intentId)).toString('base64') };
      return c.json({
        success: true,
        quote: quoteOf(swap),
        transaction,
        metadata: { intentId },
        error: null,
      });
    });
    routes.post('/finalizeInstantSwap', async (c) => {
      const person = requireCaller(sandbox, c);
      const data = ((await bodyOf(c)).swapData ?? {}) as Json;
      return c.json({ success: true, ...settle(sandbox, person.id, needText(data, 'intentId')) });
    });
    routes.post('/swap/solana/execute', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      needText(body, 'signedTransaction');
      return c.json({ success: true, ...settle(sandbox, person.id, needText(body, 'requestId')) });
    });
    routes.get('/robinhood/uniswap/orders/:id', (c) => {
      const person = requireCaller(sandbox, c);
      const swap = swapState(sandbox).get(c.req.param('id'));
      if (swap?.ownerId !== person.id) throw notFound('This order');
      return c.json({
        orderId: c.req.param('id'),
        orderStatus: swap.hash ? 'filled' : 'open',
        txHash: swap.hash ?? null,
      });
    });
  });
}

function plan(sandbox: Sandbox, ownerId: string, request: unknown): { intentId: string; swap: Swap } {
  const { chain, chainID, inputToken, outputToken, amount } = (request ?? {}) as Record<
    string,
    string | undefined
  >;
  const key = chain ?? chainID;
  const from = findToken(key ?? '', inputToken);
  const to = findToken(key ?? '', outputToken);
  if (!isChainKey(key) || !from || !to || !/^[1-9]\d*$/.test(amount ?? '')) {
    throw new Refusal(400, 'INVALID_REQUEST', 'chain, inputToken, outputToken and amount are required.');
  }
  const given = BigInt(amount ?? 0);
  const swap = {
    ownerId,
    from,
    to,
    amount: given,
    output: exchange(sandbox, { token: from, amount: given }, to),
  };
  const intentId = stableId('instant swap', ownerId, request, sandbox.now());
  swapState(sandbox).set(intentId, swap);
  return { intentId, swap };
}

const quoteOf = ({ from, to, amount, output }: Swap) => ({
  inputToken: from.address,
  outputToken: to.address,
  inAmount: String(amount),
  outAmount: String(output),
});

/** Moves the balances once; a repeat gives the same hash. */
function settle(sandbox: Sandbox, ownerId: string, intentId: string): Json {
  const swap = swapState(sandbox).get(intentId);
  if (swap?.ownerId !== ownerId) throw notFound('This swap');
  if (!swap.hash) {
    debit(sandbox, ownerId, swap.from, swap.amount);
    credit(sandbox, ownerId, swap.to, swap.output);
    swap.hash = transactionHash(swap.from.chainID, intentId);
    recordDeed(sandbox, ownerId, 'swap');
  }
  return { intentId, txHash: swap.hash, signature: swap.hash, status: 'success' };
}
