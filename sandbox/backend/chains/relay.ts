/*
 * Plays a bridge between chains: it quotes a swap, remembers the request and later tells how far
 * it has come. A quote stores the request under its id, the chains report the deposit through
 * noteRelayDeposit, and the status is worked out from the clock when somebody asks, without
 * timers. Fees of the app can be listed and claimed once per address. Requests and claims live in
 * state that belongs to one sandbox.
 */
import { formatUnits } from 'viem';
import { requireCaller } from '../../people.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { backend, bodyOf, digest, type Json, needAmount, needText, notFound, Refusal } from '../api.ts';
import {
  CHAINS,
  type ChainKey,
  findToken,
  LISTED_TOKENS,
  type ListedToken,
  nativeToken,
  tokenPrice,
} from '../tokens/catalogue.ts';
import { bridgeStatus, exchange } from './chainPlatform.ts';
import { transactionHash } from './holdings.ts';

interface BridgeRequest {
  id: string;
  depositAddress: string;
  expiresAt: number;
  /** When the money arrived on the origin chain; the bridge then delivers within seconds. */
  arrivedAt?: number;
}

/**
 * In milliseconds: the quote promises ARRIVAL / 1000 = 6 seconds, and quotedStatus keeps to the
 * same figure.
 */
const ARRIVAL = 6000;
const LIFETIME = 30_000;

const bridge = defineState(() => ({
  requests: new Map<string, BridgeRequest>(),
  /** Claims of app fees, by claiming address. */
  claimed: new Set<string>(),
}));

/** The chains call this when a transaction of a quoted request has been applied. */
export function noteRelayDeposit(sandbox: Sandbox, requestId: string): void {
  const request = bridge(sandbox).requests.get(requestId);
  // Only the first arrival counts; a second report would otherwise restart the wait. Ids that were
  // not quoted here are ignored.
  if (request) request.arrivedAt ??= sandbox.now();
}

export function relay(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post('/relay/quote', async (c) => {
      requireCaller(sandbox, c);
      return c.json(quote(sandbox, await bodyOf(c), false));
    });
    routes.post('/relay/deposit-address-quote', async (c) => {
      requireCaller(sandbox, c);
      const body = await bodyOf(c);
      // refundTo is only checked for presence; the quote does not use it.
      needText(body, 'refundTo');
      return c.json(quote(sandbox, body, true));
    });
    routes.get('/relay/chains', (c) =>
      c.json({
        chains: (Object.keys(CHAINS) as ChainKey[]).map((key) => ({
          id: CHAINS[key].relayId,
          name: key,
          displayName: CHAINS[key].name,
          vmType: key === 'solana' ? 'svm' : 'evm',
          disabled: false,
        })),
      }),
    );
    routes.post('/relay/currencies', async (c) => {
      const { chainIds, term } = await bodyOf(c);
      // An absent or non-text term becomes the empty text, which every token contains, so it
      // filters nothing. In the same way, chainIds that is not a list admits all chains.
      const wanted = typeof term === 'string' ? term.toLowerCase() : '';
      const matching = LISTED_TOKENS.filter(
        (token) =>
          (!Array.isArray(chainIds) || chainIds.includes(CHAINS[token.chainID].relayId)) &&
          `${token.symbol} ${token.name} ${token.address}`.toLowerCase().includes(wanted),
      );
      return c.json(matching.map(currencyOf));
    });
    routes.get('/relay/status/:id', (c) => {
      const id = c.req.param('id');
      // The chain platform is asked first; only when it has no status for the id does the quoted
      // request decide.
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
      // This must come before the claim is noted, because feesOf is empty from then on. A second
      // claim for the same address therefore ends here with 422.
      if (feesOf(sandbox, address).length === 0)
        throw new Refusal(422, 'NOTHING_TO_CLAIM', 'There are no fees to claim.');
      bridge(sandbox).claimed.add(address.toLowerCase());
      return c.json({ success: true, txHash: transactionHash('base', 'app-fees', address) });
    });
  });
}

/**
 * Every address has the same 1.25 USDC waiting until it claims. Both here and in the claim the
 * address is in lower case, so "0xAB" and "0xab" share one claim.
 */
function feesOf(sandbox: Sandbox, address: string): Json[] {
  if (bridge(sandbox).claimed.has(address.toLowerCase())) return [];
  const usdc = LISTED_TOKENS.find((token) => token.chainID === 'base' && token.symbol === 'USDC');
  return usdc
    ? [{ currency: currencyOf(usdc), amount: '1250000', amountFormatted: '1.25', amountUsd: '1.25' }]
    : [];
}

const currencyOf = (token: ListedToken) => ({
  chainId: CHAINS[token.chainID].relayId,
  address: token.address,
  symbol: token.symbol,
  name: token.name,
  decimals: token.decimals,
  metadata: { logoURI: token.logoURI, verified: token.verified },
});

/** The bridge names native coins by addresses of zeros (EVM) or ones (Solana). */
function currency(chainId: unknown, address: string): ListedToken {
  // Number() lets a chain id arrive as text or as a number. A missing id becomes NaN, which equals
  // no relayId, and is refused.
  const chain = (Object.keys(CHAINS) as ChainKey[]).find((key) => CHAINS[key].relayId === Number(chainId));
  if (!chain) throw new Refusal(400, 'UNSUPPORTED_CHAIN', 'No routes found: chain is not supported');
  // "0x0000" and "1111" both mean the native coin of the chain already found; anything else is
  // looked up as a token address.
  const token = /^(0x0+|1+)$/.test(address) ? nativeToken(chain) : findToken(chain, address);
  if (!token) throw new Refusal(400, 'NO_ROUTES_FOUND', 'No routes found for the requested swap');
  return token;
}

/**
 * Resolves both currencies, has exchange work out the output, and stores the request only after
 * every check has passed, so a refused quote leaves no id behind.
 */
function quote(sandbox: Sandbox, body: Json, withAddress: boolean): Json {
  const from = currency(body.originChainId, needText(body, 'originCurrency'));
  const to = currency(body.destinationChainId, needText(body, 'destinationCurrency'));
  const amount = needAmount(body, 'amount');
  const output = exchange(sandbox, { token: from, amount }, to);
  const now = sandbox.now();
  const usd = (token: ListedToken, raw: bigint) =>
    (Number(formatUnits(raw, token.decimals)) * tokenPrice(token, now)).toFixed(4);
  // The limit applies to the value put in, after rounding to four decimals: 0.49996 becomes
  // "0.5000" and passes, 0.4999 is refused.
  if (Number(usd(from, amount)) < 0.5) {
    throw new Refusal(
      400,
      'AMOUNT_TOO_LOW',
      'Swap output amount is too small to cover fees required to execute swap',
    );
  }
  // The clock is part of the id, so the same body quoted later is a new request with its own
  // deposit address.
  const id = `0x${digest('relay-quote', body, now)}`;
  const depositAddress = `0x${digest('relay-deposit', id).slice(0, 40)}`;
  bridge(sandbox).requests.set(id, { id, depositAddress, expiresAt: now + LIFETIME });
  // The fee is what the exchange loses in value: 10.0000 in and 9.9000 out make "0.1000". It is
  // reported as the relayer's share, the others as "0".
  const fee = (Number(usd(from, amount)) - Number(usd(to, output))).toFixed(4);
  // The minimum is 99.5 % of the amount in whole units, rounded down: 1999n gives 1989.
  const side = (token: ListedToken, raw: bigint) => ({
    currency: currencyOf(token),
    amount: String(raw),
    amountFormatted: formatUnits(raw, token.decimals),
    amountUsd: usd(token, raw),
    minimumAmount: String((raw * 995n) / 1000n),
  });
  const data =
    from.chainID === 'solana'
      ? { instructions: [], addressLookupTableAddresses: [] }
      : {
          from: body.user,
          to: depositAddress,
          data: '0x',
          value: from.is_native ? String(amount) : '0',
          chainId: CHAINS[from.chainID].relayId,
        };
  // The step carries the id with which the app asks for the status. Spreading false adds nothing,
  // so depositAddress appears only when the caller wanted one.
  return {
    steps: [
      {
        id: 'deposit',
        kind: 'transaction',
        requestId: id,
        ...(withAddress && { depositAddress }),
        items: [
          {
            status: 'incomplete',
            data,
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
      recipient: body.recipient ?? body.user,
      currencyIn: side(from, amount),
      currencyOut: side(to, output),
      timeEstimate: ARRIVAL / 1000,
    },
  };
}

function quotedStatus(sandbox: Sandbox, id: string): Json | undefined {
  const request = bridge(sandbox).requests.get(id);
  if (!request) return undefined;
  if (request.arrivedAt === undefined) return { requestId: id, status: 'waiting' };
  // With an arrival at 10000 the status is "pending" up to 15999 and "success" from 16000 on.
  const isDelivered = sandbox.now() - request.arrivedAt >= ARRIVAL;
  return { requestId: id, status: isDelivered ? 'success' : 'pending' };
}
