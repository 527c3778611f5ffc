import type { Hex } from 'viem';
import { encodeFunctionData, erc20Abi, formatUnits } from 'viem';
import { backend, bodyOf, digest, type Json, needAmount, needText, notFound, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { isEvmChainName, NETWORKS } from '../../world/chains/evm/networks.ts';
import { balanceOf, mint } from '../../world/chains/ledger.ts';
import { transferInstructions } from '../../world/chains/solana/solanaTransactions.ts';
import { CHAIN_TOKENS, type ChainToken, tokenAt } from '../../world/chains/tokens.ts';
import { accountAt, deposit } from '../../world/hyperliquid/accounts.ts';
import { solanaAddress, transactionHash } from '../../world/money/holdings.ts';
import { isSignedBy } from '../../world/money/signatures.ts';
import { requireCaller } from '../../world/people/people.ts';
import { CHAINS, tokenPrice } from '../../world/tokens/catalogue.ts';
import { bridgeStatus, exchange } from './chainPlatform.ts';
import {
  authorizationStep,
  HYPERLIQUID_ID,
  HYPERLIQUID_USDC,
  nonceMapping,
  transferData,
  type Withdrawal,
} from './relayHyperliquid.ts';

type Currency = ChainToken | typeof HYPERLIQUID_USDC;

/** One quoted bridge: what has to arrive at its address, and what then goes out on the other chain. */
interface BridgeRequest extends Withdrawal {
  from: Currency;
  to: Currency;
  output: bigint;
  recipient: string;
  refundTo: string;
  expiresAt: number;
  /** Money from Hyperliquid goes back unless its sender has said which request it is for. */
  isAuthorized: boolean;
  /** When the money arrived on the origin chain; the bridge then delivers within seconds. */
  arrivedAt?: number;
  end?: 'success' | 'refund';
}

const ARRIVAL = 6000;
/** Money that comes later than this goes back. */
const LIFETIME = 120_000;

const bridge = defineState(() => ({
  requests: new Map<string, BridgeRequest>(),
  /** Claims of app fees, by claiming address. */
  claimed: new Set<string>(),
}));

function heldAt(sandbox: Sandbox, { chain, asset }: Currency, address: string): bigint {
  return chain === 'hyperliquid'
    ? accountAt(sandbox, address).usdc.spot
    : balanceOf(sandbox, chain, address, asset);
}

/** A negative amount takes away. */
function pay(sandbox: Sandbox, { chain, asset }: Currency, address: string, amount: bigint): void {
  if (chain === 'hyperliquid') deposit(accountAt(sandbox, address), 'spot', amount);
  else mint(sandbox, chain, address, asset, amount);
}

/** Looks for money that has arrived, and delivers what is due. */
function settle(sandbox: Sandbox, request: BridgeRequest): void {
  const { from, to, amount, output, depositAddress, recipient, refundTo, expiresAt } = request;
  if (request.end) return;
  const now = sandbox.now();
  if (heldAt(sandbox, from, depositAddress) < amount) return;
  request.arrivedAt ??= now;
  if (now - request.arrivedAt < ARRIVAL) return;
  pay(sandbox, from, depositAddress, -amount);
  const goesBack = request.arrivedAt > expiresAt || !request.isAuthorized;
  if (goesBack) pay(sandbox, from, refundTo, amount);
  else pay(sandbox, to, recipient, output);
  request.end = goesBack ? 'refund' : 'success';
}

const RELAY_IDS: Readonly<Record<Currency['chain'], { id: number; name: string }>> = {
  solana: { id: CHAINS.solana.relayId, name: 'Solana' },
  bsc: { id: 56, name: 'BNB Smart Chain' },
  base: { id: 8453, name: 'Base' },
  polygon: { id: 137, name: 'Polygon' },
  robinhood: { id: 4663, name: 'Robinhood Chain' },
  arbitrum: { id: 42161, name: 'Arbitrum One' },
  hyperliquid: { id: HYPERLIQUID_ID, name: 'Hyperliquid' },
};
const CHAIN_NAMES = Object.keys(RELAY_IDS) as Currency['chain'][];

export function relay(sandbox: Sandbox): void {
  sandbox.onTick(500, () => {
    for (const request of bridge(sandbox).requests.values()) settle(sandbox, request);
  });
  // The one address of the bridge that the app calls itself, not through the backend.
  sandbox.app.post('/relay/authorize', async (c) => {
    const { id, wallet, nonce } = await bodyOf(c).catch((): Json => ({}));
    const request = bridge(sandbox).requests.get(String(id));
    if (request?.from !== HYPERLIQUID_USDC || request.user !== wallet || request.nonce !== nonce) {
      return c.json({ message: 'Request not found' }, 404);
    }
    if (sandbox.now() > request.expiresAt) return c.json({ message: 'Quote expired' }, 400);
    if (!(await isSignedBy(request.user, nonceMapping(request), c.req.query('signature')))) {
      return c.json({ message: 'Invalid signature' }, 400);
    }
    request.isAuthorized = true;
    return c.json({ requestId: request.id });
  });
  backend(sandbox, (routes) => {
    routes.post('/relay/quote', async (c) => {
      requireCaller(sandbox, c);
      return c.json(quote(sandbox, await bodyOf(c), false));
    });
    routes.post('/relay/deposit-address-quote', async (c) => {
      requireCaller(sandbox, c);
      const body = await bodyOf(c);
      needText(body, 'refundTo');
      return c.json(quote(sandbox, body, true));
    });
    routes.get('/relay/chains', (c) =>
      c.json({
        chains: CHAIN_NAMES.map((name) => ({
          id: RELAY_IDS[name].id,
          name,
          displayName: RELAY_IDS[name].name,
          vmType: name === 'solana' ? 'svm' : name === 'hyperliquid' ? 'hypevm' : 'evm',
          disabled: false,
        })),
      }),
    );
    routes.post('/relay/currencies', async (c) => {
      const { chainIds, term } = await bodyOf(c);
      const wanted = typeof term === 'string' ? term.toLowerCase() : '';
      const matching = [...CHAIN_TOKENS, HYPERLIQUID_USDC].filter(
        (token) =>
          (!Array.isArray(chainIds) || chainIds.includes(RELAY_IDS[token.chain].id)) &&
          `${token.symbol} ${token.name} ${addressOf(token)}`.toLowerCase().includes(wanted),
      );
      return c.json(matching.map(currencyOf));
    });
    routes.get('/relay/status/:id', (c) => {
      const id = c.req.param('id');
      const status = bridgeStatus(sandbox, id) ?? quotedStatus(sandbox, id);
      if (!status) throw notFound('This bridge request');
      return c.json(status);
    });
    routes.get('/relay/app-fees/:address/balances', (c) => {
      requireCaller(sandbox, c);
      return c.json({ balances: feesOf(sandbox, c.req.param('address')) });
    });
    routes.post('/relay/app-fees/:address/claim', async (c) => {
      requireCaller(sandbox, c);
      const address = c.req.param('address');
      const body = await bodyOf(c);
      needText(body, 'recipient');
      if (feesOf(sandbox, address).length === 0)
        throw new Refusal(422, 'NOTHING_TO_CLAIM', 'There are no fees to claim.');
      bridge(sandbox).claimed.add(address.toLowerCase());
      return c.json({ success: true, txHash: transactionHash('base', 'app-fees', address) });
    });
  });
}

function feesOf(sandbox: Sandbox, address: string): Json[] {
  if (bridge(sandbox).claimed.has(address.toLowerCase())) return [];
  const usdc = CHAIN_TOKENS.find((token) => token.chain === 'base' && token.symbol === 'USDC');
  return usdc
    ? [{ currency: currencyOf(usdc), amount: '1250000', amountFormatted: '1.25', amountUsd: '1.25' }]
    : [];
}

/** The bridge names native coins by addresses of zeros (EVM) or ones (Solana). */
const addressOf = ({ chain, asset }: Currency) => {
  if (asset !== 'native') return asset;
  return chain === 'solana' ? '1'.repeat(32) : `0x${'0'.repeat(40)}`;
};

const currencyOf = (token: Currency) => ({
  chainId: RELAY_IDS[token.chain].id,
  address: addressOf(token),
  symbol: token.symbol,
  name: token.name,
  decimals: token.decimals,
  metadata: { logoURI: `http://localhost:8787/art/coin/${token.symbol}.svg`, verified: true },
});

function currency(chainId: unknown, address: string): Currency {
  const chain = CHAIN_NAMES.find((name) => RELAY_IDS[name].id === Number(chainId));
  if (!chain) throw new Refusal(400, 'UNSUPPORTED_CHAIN', 'No routes found: chain is not supported');
  const token =
    chain === 'hyperliquid'
      ? address === HYPERLIQUID_USDC.asset && HYPERLIQUID_USDC
      : tokenAt(chain, /^(0x0+|1+)$/.test(address) ? 'native' : address);
  if (!token) throw new Refusal(400, 'NO_ROUTES_FOUND', 'No routes found for the requested swap');
  return token;
}

function quote(sandbox: Sandbox, body: Json, withAddress: boolean): Json {
  const from = currency(body.originChainId, needText(body, 'originCurrency'));
  const to = currency(body.destinationChainId, needText(body, 'destinationCurrency'));
  const amount = needAmount(body, 'amount');
  const user = needText(body, 'user');
  const output = exchange(sandbox, { token: from, amount }, to);
  const now = sandbox.now();
  const usd = (token: Currency, raw: bigint) =>
    (Number(formatUnits(raw, token.decimals)) * tokenPrice(token, now)).toFixed(4);
  if (Number(usd(from, amount)) < 0.5) {
    throw new Refusal(
      400,
      'AMOUNT_TOO_LOW',
      'Swap output amount is too small to cover fees required to execute swap',
    );
  }
  const { requests } = bridge(sandbox);
  const id = `0x${digest('relay-quote', body, now, requests.size)}`;
  const depositAddress =
    from.chain === 'solana'
      ? solanaAddress('relay-deposit', id)
      : `0x${digest('relay-deposit', id).slice(0, 40)}`;
  const recipient = typeof body.recipient === 'string' ? body.recipient : user;
  const refundTo = typeof body.refundTo === 'string' ? body.refundTo : user;
  const request: BridgeRequest = {
    id,
    user,
    from,
    to,
    amount,
    output,
    recipient,
    refundTo,
    depositAddress,
    expiresAt: now + LIFETIME,
    // Two quotes of the same millisecond must not share a nonce.
    nonce: now + requests.size,
    isAuthorized: from.chain !== 'hyperliquid',
  };
  requests.set(id, request);
  const fee = (Number(usd(from, amount)) - Number(usd(to, output))).toFixed(4);
  const side = (token: Currency, raw: bigint) => ({
    currency: currencyOf(token),
    amount: String(raw),
    amountFormatted: formatUnits(raw, token.decimals),
    amountUsd: usd(token, raw),
    minimumAmount: String((raw * 995n) / 1000n),
  });
  return {
    steps: [
      ...(request.isAuthorized ? [] : [authorizationStep(request)]),
      {
        id: 'deposit',
        kind: 'transaction',
        requestId: id,
        ...(withAddress && { depositAddress }),
        items: [
          {
            status: 'incomplete',
            data:
              from.chain === 'hyperliquid'
                ? transferData(sandbox, request)
                : depositStep(from, amount, user, depositAddress),
            check: { endpoint: `/intents/status?requestId=${id}`, method: 'GET' },
          },
        ],
      },
    ],
    fees: Object.fromEntries(
      (['gas', 'relayer', 'app', 'subsidized'] as const).map((name) => [
        name,
        { amountUsd: name === 'relayer' ? fee : '0' },
      ]),
    ),
    details: {
      operation: 'bridge',
      recipient,
      currencyIn: side(from, amount),
      currencyOut: side(to, output),
      timeEstimate: ARRIVAL / 1000,
    },
  };
}

/** The transaction that the person's wallet has to send. */
function depositStep(token: ChainToken, amount: bigint, user: string, depositAddress: string): Json {
  if (!isEvmChainName(token.chain)) {
    return { instructions: transferInstructions(token, amount, user, depositAddress) };
  }
  const { chainId, baseFee, priorityFee } = NETWORKS[token.chain];
  const isCoin = token.asset === 'native';
  const args = [depositAddress as Hex, amount] as const;
  return {
    from: user,
    to: isCoin ? depositAddress : token.asset,
    data: isCoin ? '0x' : encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args }),
    value: isCoin ? String(amount) : '0',
    chainId,
    maxFeePerGas: String(baseFee * 2n + priorityFee),
    maxPriorityFeePerGas: String(priorityFee),
  };
}

function quotedStatus(sandbox: Sandbox, id: string): Json | undefined {
  const request = bridge(sandbox).requests.get(id);
  if (!request) return undefined;
  settle(sandbox, request);
  return { requestId: id, status: request.end ?? (request.arrivedAt === undefined ? 'waiting' : 'pending') };
}
