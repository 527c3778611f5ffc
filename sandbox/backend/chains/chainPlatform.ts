/*
 * Serves the chain routes of the backend: a write is first prepared, then submitted, and can be
 * read in between. A preparation turns the request into a plan, checks the funds and stores an
 * operation, but moves no balance. Only the submission takes from and adds to the owner's
 * holdings, and it marks the operation as submitted. Its later states are not stored but worked
 * out from the sandbox's clock at each reading. Operations and the memory of repeated writes are
 * kept for each sandbox, while the balances live with the holdings, which the portfolio reads.
 */
import type { Context } from 'hono';
import { formatUnits } from 'viem';
import { type Person, requireCaller } from '../../people.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import {
  backend,
  bodyOf,
  createRepeats,
  digest,
  type Json,
  needAmount,
  needText,
  notFound,
  Refusal,
  stableId,
} from '../api.ts';
import {
  CHAINS,
  type ChainKey,
  findToken,
  isChainKey,
  LISTED_TOKENS,
  type ListedToken,
  nativeToken,
  tokenPrice,
} from '../tokens/catalogue.ts';
import {
  assetKeyOf,
  assetOf,
  credit,
  debit,
  holdingsOf,
  needFunds,
  tokenOfAsset,
  transactionHash,
} from './holdings.ts';

/** Prepared writes have this long to be signed and submitted. */
const LIFETIME = 90_000;
/**
 * Both waits are milliseconds counted from the submission, not from each other, so this one must
 * stay below the next.
 */
const CONFIRMED_AFTER = 2000;
const FINALIZED_AFTER = 8000;
/** What swaps and bridges keep of the value, in ten-thousandths. */
const FEE = 30n;

/**
 * The amount is in base units, so it means nothing without the decimals of its token.
 */
interface Move {
  token: ListedToken;
  amount: bigint;
}

/**
 * Once stored, an operation changes in one place only: submit sets its last field. A missing value
 * there means that no balance has moved.
 */
interface Operation {
  id: string;
  ownerId: string;
  kind: 'swap' | 'transfer' | 'bridge';
  chain: string;
  createdAt: number;
  expiresAt: number;
  base64: string;
  fingerprint: string;
  gives: Move;
  /** What comes back to the owner; nothing for a transfer to somebody else. */
  gets?: Move;
  recipient?: string;
  requestId?: string;
  submitted?: { at: number; transaction: string; hash: string };
}

/**
 * Operations are found by id, and the map keeps them in the order of their preparation. Keys for
 * preparing and for submitting are remembered apart, so the same key may serve once for each.
 */
const platform = defineState(() => ({
  operations: new Map<string, Operation>(),
  preparations: createRepeats<Operation>(),
  submissions: createRepeats<void>(),
}));

export function chainPlatform(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/v2/chains', (c) => c.json(manifest()));
    routes.get('/v2/portfolio', (c) =>
      c.json(portfolioOf(sandbox, requireCaller(sandbox, c).id, c.req.query('chain'))),
    );
    routes.get('/v2/activity', (c) => {
      const person = requireCaller(sandbox, c);
      const chain = c.req.query('chain');
      // The filter leaves out what was never submitted and makes a new array, so reversing it
      // below leaves the stored order alone. What was prepared last comes first.
      const mine = [...platform(sandbox).operations.values()].filter(
        (operation) =>
          operation.ownerId === person.id && operation.submitted && (!chain || operation.chain === chain),
      );
      return c.json({ activities: mine.reverse().map((operation) => activityOf(sandbox, operation)) });
    });

    routes.post('/v2/operations/solana/transfers', (c) => prepare(sandbox, c, transfer));
    routes.post('/v2/operations/relay/bridges', (c) => prepare(sandbox, c, bridge));
    // Only this route names its chain in the path. The routes for transfers and bridges give no
    // such parameter, and their plans ignore the chain that is passed to them.
    routes.post('/v2/operations/:chain/swaps', (c) => prepare(sandbox, c, swap));
    routes.get('/v2/operations/:id', (c) => {
      const person = requireCaller(sandbox, c);
      return c.json(recordOf(sandbox, operationOf(sandbox, person, c.req.param('id'))));
    });
    routes.post('/v2/operations/:id/steps/:step/submissions', async (c) => {
      const person = requireCaller(sandbox, c);
      const operation = operationOf(sandbox, person, c.req.param('id'));
      if (c.req.param('step') !== 'transaction') throw notFound('This step');
      const body = await bodyOf(c);
      // The operation's id is part of the remembered request, so one key can't submit two
      // operations, even with equal bodies.
      const request = [operation.id, body];
      // A replay with the same key and body skips submit, so the balances move once. If submit
      // throws, the key is not remembered and can be used again.
      platform(sandbox).submissions.once(person.id, needKey(c), request, () =>
        submit(sandbox, operation, body),
      );
      return c.json(recordOf(sandbox, operation));
    });
  });
}

function needKey(c: Context): string {
  const key = c.req.header('idempotency-key');
  if (key && /^[A-Za-z0-9._:-]{1,128}$/.test(key)) return key;
  throw new Refusal(400, 'INVALID_REQUEST', 'A valid Idempotency-Key header is required.');
}

/**
 * The part of an operation that depends on its kind. Prepare adds the id, the owner, the times and
 * the quote.
 */
type Plan = Pick<Operation, 'kind' | 'chain' | 'gives' | 'gets' | 'recipient' | 'requestId'>;

/** The same key gives the operation that was already prepared for it, however far it is by now. */
async function prepare(
  sandbox: Sandbox,
  c: Context,
  plan: (sandbox: Sandbox, body: Json, chain: string, person: Person) => Plan,
): Promise<Response> {
  const person = requireCaller(sandbox, c);
  const body = await bodyOf(c);
  const { operations, preparations } = platform(sandbox);
  const key = needKey(c);
  // The path counts as part of the request: the same key with the same body on another chain's
  // swap route is refused with 409. A plan that throws leaves nothing behind, neither an operation
  // nor a used key.
  const { made } = preparations.once(person.id, key, [c.req.path, body], () => {
    const planned = plan(sandbox, body, c.req.param('chain') ?? 'solana', person);
    // This checks the funds but reserves nothing. Two operations that each need the whole balance
    // can both be prepared; the second to be submitted is then refused by debit.
    needFunds(sandbox, person.id, planned.gives.token, planned.gives.amount);
    // A key belongs to one operation of one person, so the id made from both is unique among these
    // and is the same in every run.
    const id = stableId('operation', person.id, key);
    const operation: Operation = {
      ...planned,
      id,
      ownerId: person.id,
      createdAt: sandbox.now(),
      expiresAt: sandbox.now() + LIFETIME,
      base64: Buffer.from(JSON.stringify({ operation: id, ...body })).toString('base64'),
      fingerprint: digest('quote', id),
    };
    operations.set(id, operation);
    return operation;
  });
  return c.json(recordOf(sandbox, made), 201);
}

function transfer(sandbox: Sandbox, body: Json, _chain: string, person: Person): Plan {
  const token = tokenOfAsset(body.asset);
  const recipient = needText(body, 'recipient');
  const held = holdingsOf(sandbox, person.id).get(token) ?? 0n;
  // The whole balance of the coin leaves enough to pay for its own way.
  const whole = token.is_native ? held - 5000n : held;
  // With sendMax, any amountRaw in the body is ignored. A balance of 2500000000 in the native coin
  // sends 2499995000; one of 5000 or less leaves nothing to send and is refused below.
  const amount = body.sendMax === true ? whole : needAmount(body, 'amountRaw');
  if (amount <= 0n) throw new Refusal(422, 'INSUFFICIENT_BALANCE', `There is no ${token.symbol} to send.`);
  // Without a receiving side, submit only takes from the sender; the recipient is recorded but
  // nobody's holdings grow.
  return { kind: 'transfer', chain: 'solana', gives: { token, amount }, recipient };
}

function swap(sandbox: Sandbox, body: Json, chain: string): Plan {
  const from = tokenOfAsset(body.inputAsset);
  const to = tokenOfAsset(body.outputAsset);
  if (from.chainID !== chain || to.chainID !== chain || from === to) {
    throw new Refusal(422, 'ROUTE_NOT_FOUND', 'There is no route between these assets.');
  }
  const gives = { token: from, amount: needAmount(body, 'inputAmountRaw') };
  return { kind: 'swap', chain, gives, gets: { token: to, amount: exchange(sandbox, gives, to) } };
}

function bridge(sandbox: Sandbox, body: Json, _chain: string, person: Person): Plan {
  // The comparison is strict, so a chain id sent as another type than the catalogue's finds no
  // chain, and the bridge ends in ROUTE_NOT_FOUND.
  const chainOf = (id: unknown) =>
    (Object.keys(CHAINS) as ChainKey[]).find((chain) => CHAINS[chain].relayId === id);
  // A listed address wins. Otherwise an address made only of zeros after 0x, or only of ones,
  // stands for the chain's native coin.
  const tokenOf = (chain: ChainKey | undefined, address: string) =>
    chain && (findToken(chain, address) ?? (/^(0x0+|1+)$/.test(address) ? nativeToken(chain) : undefined));
  const from = tokenOf(chainOf(body.originChainId), needText(body, 'originCurrency'));
  const to = tokenOf(chainOf(body.destinationChainId), needText(body, 'destinationCurrency'));
  if (!from || !to) throw new Refusal(422, 'ROUTE_NOT_FOUND', 'No route found for this transfer.');
  const gives = { token: from, amount: needAmount(body, 'inputAmountRaw') };
  const gets = { token: to, amount: exchange(sandbox, gives, to) };
  // An output equal to the minimum passes. The output is fixed here, so later price changes don't
  // alter what the submission credits.
  if (gets.amount < needAmount(body, 'minimumOutputAmountRaw')) {
    throw new Refusal(422, 'PRICE_MOVED', 'The price has moved. Please check the new amount.');
  }
  // The time makes this id differ between preparations with equal bodies. A replay keeps the first
  // one, because the plan doesn't run again.
  const requestId = `0x${digest('relay', person.id, body, sandbox.now())}`;
  return {
    kind: 'bridge',
    chain: from.chainID,
    gives,
    gets,
    recipient: needText(body, 'recipient'),
    requestId,
  };
}

/** What an amount is worth in another token, less the fee; rounded down. */
export function exchange(sandbox: Sandbox, { token, amount }: Move, to: ListedToken): bigint {
  // Prices become whole numbers with twelve decimal places, so that the rest is exact bigint
  // arithmetic.
  const price = (priced: ListedToken) => BigInt(Math.round(tokenPrice(priced, sandbox.now()) * 1e12));
  // Everything is multiplied before the single division, so rounding happens once. For example,
  // 2000000000 units of a token with 9 decimals at 150 dollars, into one with 6 decimals at 1
  // dollar, give 300000000 less 0.3 percent: 299100000.
  const value = amount * price(token) * 10n ** BigInt(to.decimals) * (10_000n - FEE);
  return value / (price(to) * 10n ** BigInt(token.decimals) * 10_000n);
}

/**
 * An unknown id and somebody else's operation get the same answer, so the reply doesn't tell that
 * the other one exists.
 */
function operationOf(sandbox: Sandbox, person: Person, id: string): Operation {
  const operation = platform(sandbox).operations.get(id);
  if (operation?.ownerId !== person.id) throw notFound('This operation');
  return operation;
}

function submit(sandbox: Sandbox, operation: Operation, body: Json): void {
  const transaction = needText(body, 'signedTransaction');
  // This comes before the expiry check, so sending the same transaction again under a new key
  // succeeds quietly even after the lifetime has passed.
  if (operation.submitted) {
    if (operation.submitted.transaction === transaction) return;
    throw new Refusal(409, 'ALREADY_SUBMITTED', 'This operation has been submitted already.');
  }
  if (stateOf(sandbox, operation) === 'EXPIRED') {
    throw new Refusal(409, 'OPERATION_EXPIRED', 'The prepared transaction expired.');
  }
  // The fingerprint is optional; it is compared only when the body carries one.
  if (body.quoteFingerprint !== undefined && body.quoteFingerprint !== operation.fingerprint) {
    throw new Refusal(409, 'QUOTE_MISMATCH', 'The signed transaction belongs to another quote.');
  }
  // The debit must come first: it throws when the funds are gone, and then nothing is credited and
  // the operation stays unsubmitted.
  debit(sandbox, operation.ownerId, operation.gives.token, operation.gives.amount);
  if (operation.gets) credit(sandbox, operation.ownerId, operation.gets.token, operation.gets.amount);
  const hash = transactionHash(operation.chain, operation.id, transaction);
  operation.submitted = { at: sandbox.now(), transaction, hash };
}

/**
 * A submission outweighs the expiry. Unsubmitted, an operation is expired from exactly 90000 ms
 * on; submitted, it is SUBMITTED at 1999 ms, CONFIRMED from 2000 and FINALIZED from 8000.
 */
function stateOf(sandbox: Sandbox, { submitted, expiresAt }: Operation): string {
  if (!submitted) return sandbox.now() < expiresAt ? 'PREPARED' : 'EXPIRED';
  const age = sandbox.now() - submitted.at;
  if (age < CONFIRMED_AFTER) return 'SUBMITTED';
  return age < FINALIZED_AFTER ? 'CONFIRMED' : 'FINALIZED';
}

/**
 * The transaction to sign is handed out only while it can still be submitted, and a retry is
 * called safe only once it has expired unsubmitted.
 */
function recordOf(sandbox: Sandbox, operation: Operation): Json {
  const state = stateOf(sandbox, operation);
  const quote = { base64: operation.base64, quoteFingerprint: operation.fingerprint };
  return {
    operationId: operation.id,
    kind: operation.kind,
    state,
    expiresAt: new Date(operation.expiresAt).toISOString(),
    safeToRetry: state === 'EXPIRED',
    ...(state === 'PREPARED' && { transaction: quote }),
    ...(operation.submitted && { transactionHash: operation.submitted.hash }),
    ...(operation.requestId && { requestId: operation.requestId }),
    ...(operation.gets && { outputAmountRaw: String(operation.gets.amount) }),
  };
}

/** The state of a bridge that the chain platform prepared, as the bridge itself reports it. */
export function bridgeStatus(sandbox: Sandbox, requestId: string): Json | undefined {
  const operation = [...platform(sandbox).operations.values()].find((one) => one.requestId === requestId);
  if (!operation) return undefined;
  const state = stateOf(sandbox, operation);
  // FINALIZED is left out on purpose of the lookup, which then gives undefined and becomes success
  // below.
  const status = { PREPARED: 'waiting', EXPIRED: 'failure', SUBMITTED: 'pending', CONFIRMED: 'pending' }[
    state
  ];
  return {
    requestId,
    status: status ?? 'success',
    txHashes: operation.submitted ? [operation.submitted.hash] : [],
  };
}

function activityOf(sandbox: Sandbox, operation: Operation): Json {
  const sideOf = ({ token, amount }: Move) => ({
    asset: assetOf(token),
    symbol: token.symbol,
    quantity: quantityOf(token, amount),
  });
  return {
    id: operation.id,
    kind: operation.kind,
    chain: operation.chain,
    state: stateOf(sandbox, operation),
    sent: sideOf(operation.gives),
    ...(operation.gets && { received: sideOf(operation.gets) }),
    ...(operation.recipient && { recipient: operation.recipient }),
    transactionHash: operation.submitted?.hash,
    occurredAt: new Date(operation.submitted?.at ?? operation.createdAt).toISOString(),
  };
}

const quantityOf = (token: ListedToken, amount: bigint) => ({
  raw: String(amount),
  decimals: token.decimals,
  formatted: formatUnits(amount, token.decimals),
});

function portfolioOf(sandbox: Sandbox, personId: string, chain: string | undefined): Json {
  if (chain !== undefined && !isChainKey(chain)) {
    throw new Refusal(400, 'CHAIN_NOT_SUPPORTED', 'This chain is not supported.');
  }
  const now = sandbox.now();
  const held = [...holdingsOf(sandbox, personId)].filter(([, amount]) => amount > 0n);
  // This goes through floating point, which is enough for showing dollars; balances themselves
  // stay bigint.
  const valueAt = (token: ListedToken, amount: bigint, at: number) =>
    Number(formatUnits(amount, token.decimals)) * tokenPrice(token, at);
  const totalAt = (at: number) => held.reduce((sum, [token, amount]) => sum + valueAt(token, amount, at), 0);
  const chains = (['solana', 'bsc', 'base', 'robinhood'] as const).filter((key) => !chain || key === chain);
  const total = totalAt(now);
  // Today's amounts are priced as of 24 hours ago, so only price changes count as gain. A total of
  // 110 against 100 gives 10 and 10.00 percent; with no holdings the divisor becomes 1 and the
  // result 0.00.
  const gain = total - totalAt(now - 86_400_000);
  return {
    snapshots: chains.map((key) => ({
      chain: key,
      holdings: held
        .filter(([token]) => token.chainID === key)
        .map(([token, amount]) => ({
          asset: assetOf(token),
          assetKey: assetKeyOf(token),
          quantity: quantityOf(token, amount),
          name: token.name,
          symbol: token.symbol,
          logoUrl: token.logoURI,
          price: {
            priceUsd: String(tokenPrice(token, now)),
            valueUsd: valueAt(token, amount, now).toFixed(2),
            observedAt: new Date(now).toISOString(),
          },
          visibility: 'visible',
          visibilityReason: null,
          tokenProgram: key === 'solana' && !token.is_native ? 'spl-token' : null,
          capabilities: { send: true, swap: true },
        })),
    })),
    totals: { visibleUsd: total.toFixed(2), allPricedUsd: total.toFixed(2) },
    pnl: { totalUsd: gain.toFixed(2), percentage: ((gain / (total - gain || 1)) * 100).toFixed(2) },
  };
}

/**
 * The last entry is the path segment before an account's address, which differs between explorers.
 * The record type demands an entry for each chain key.
 */
const EXPLORERS: Record<ChainKey, [name: string, site: string, account: string]> = {
  solana: ['Solscan', 'https://solscan.io', 'account'],
  bsc: ['BscScan', 'https://bscscan.com', 'address'],
  base: ['BaseScan', 'https://basescan.org', 'address'],
  polygon: ['PolygonScan', 'https://polygonscan.com', 'address'],
  robinhood: ['Robinhood Chain Blockscout', 'https://robinhoodchain.blockscout.com', 'address'],
};

function manifest(): Json {
  const chains = (Object.keys(CHAINS) as ChainKey[]).map((key) => {
    const { networkId, relayId, name } = CHAINS[key];
    const [explorer, site, account] = EXPLORERS[key];
    const coin = LISTED_TOKENS.find((token) => token.chainID === key && token.is_native);
    // The braces around address, transaction and token in the templates below carry no dollar
    // sign: they are sent as they stand, as places to fill in.
    return {
      key,
      family: key === 'solana' ? 'solana' : 'eip155',
      networkId,
      relayNetworkId: relayId,
      name,
      shortName: { bsc: 'BNB Chain', robinhood: 'Robinhood' }[key as string] ?? name,
      nativeAsset: {
        kind: 'native',
        symbol: coin?.symbol,
        name: coin?.name,
        decimals: coin?.decimals,
        icon: { url: coin?.logoURI, fallback: coin?.symbol },
      },
      explorer: {
        name: explorer,
        baseUrl: site,
        addressTemplate: `${site}/${account}/{address}`,
        transactionTemplate: `${site}/tx/{transaction}`,
        tokenTemplate: `${site}/token/{token}`,
      },
      icon: { url: coin?.logoURI, fallback: key === 'base' ? 'BASE' : coin?.symbol },
    };
  });
  return { schemaVersion: 3, chains };
}
