/*
 * Serves the routes by which a person prepares, submits and follows transfers, swaps and bridges.
 * The body of a request first becomes a plan, which is stored as an operation together with the
 * text to sign; the signed text then sets the money in motion. How far an operation has come is
 * not stored: it is worked out from the clock and, on Solana, from what has landed. A bridge also
 * leaves a request with bridgeRequests.ts, whose timer delivers once the deposit has arrived.
 */
import { base58 } from '@scure/base';
import type { Context } from 'hono';
import {
  backend,
  bodyOf,
  createRepeats,
  digest,
  type Json,
  needAmount,
  needKey,
  needText,
  notFound,
  Refusal,
  stableId,
} from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { mint } from '../../world/chains/ledger.ts';
import { solanaState } from '../../world/chains/solana/chain.ts';
import {
  completeAndSend,
  platformAccount,
  prepareMoves,
  type SolanaMove,
} from '../../world/chains/solana/solanaTransactions.ts';
import { CHAIN_TOKENS, type ChainToken, tokenAt } from '../../world/chains/tokens.ts';
import { hasHabit } from '../../world/money/habits.ts';
import {
  assetNameOf,
  assetOf,
  credit,
  debit,
  holdingOf,
  needFunds,
  tokenOfAsset,
  transactionHash,
} from '../../world/money/holdings.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import {
  CHAINS,
  type ChainKey,
  findToken,
  type ListedToken,
  nativeToken,
  tokenPrice,
} from '../../world/tokens/catalogue.ts';
import {
  type BridgeRequest,
  bridgeRequests,
  type Currency,
  depositAddressOf,
  hasPriceMoved,
} from './bridgeRequests.ts';
import { manifest, manifestLevers, portfolioOf, quantityOf } from './portfolio.ts';

/** Prepared writes have this long to be signed and submitted; no Solana transaction lives longer. */
const LIFETIME = 55_000;
const CONFIRMED_AFTER = 2000;
const FINALIZED_AFTER = 8000;
/** What swaps and bridges keep of the value, in ten-thousandths. */
const FEE = 30n;

/**
 * The amount is in the token's smallest unit, so it means nothing without the token's decimals.
 */
interface Move {
  token: ListedToken;
  amount: bigint;
}

/**
 * Once stored, an operation itself changes only by being submitted. Its bridge request is the same
 * object that bridgeRequests.ts works on, so what happens to it there shows here too.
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
  /** The account that held it is closed. */
  isLast?: boolean;
  /** What the bridge does with the money once it has it. */
  bridge?: BridgeRequest;
  /**
   * The signed text is kept so that the same submission can be told from a different one.
   */
  submitted?: { at: number; transaction: string; hash: string };
}

const platform = defineState(() => ({
  operations: new Map<string, Operation>(),
  preparations: createRepeats<Operation>(),
  submissions: createRepeats<void>(),
}));

export function chainPlatform(sandbox: Sandbox): void {
  manifestLevers(sandbox);
  backend(sandbox, (routes) => {
    routes.get('/v2/chains', (c) => c.json(manifest(sandbox)));
    routes.get('/v2/portfolio', (c) =>
      c.json(portfolioOf(sandbox, requireCaller(sandbox, c).id, c.req.query('chain'))),
    );
    routes.get('/v2/activity', (c) => {
      const person = requireCaller(sandbox, c);
      const chain = c.req.query('chain');
      // A map keeps the order in which entries were added, so the reversed list begins with the
      // operation that was prepared last, not the one submitted last.
      const mine = [...platform(sandbox).operations.values()].filter(
        (operation) =>
          operation.ownerId === person.id && operation.submitted && (!chain || operation.chain === chain),
      );
      return c.json({ activities: mine.reverse().map((operation) => activityOf(sandbox, operation)) });
    });

    routes.post('/v2/operations/solana/transfers', (c) => prepare(sandbox, c, transfer));
    routes.post('/v2/operations/relay/bridges', (c) => prepare(sandbox, c, bridge));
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
      const request = [operation.id, body];
      platform(sandbox).submissions.once(person.id, needKey(c), request, () =>
        submit(sandbox, operation, body),
      );
      // Built anew each time, so a repeated submission shows how far the operation is by now.
      return c.json(recordOf(sandbox, operation));
    });
  });
}

type Plan = Pick<Operation, 'kind' | 'chain' | 'gives' | 'gets' | 'recipient' | 'isLast' | 'bridge'>;

/** What a Solana transaction has to do for the plan. What a bridge gives arrives on its own chain later. */
function movesOf(
  sandbox: Sandbox,
  { kind, gives, gets, recipient, isLast, bridge }: Plan,
  personId: string,
): SolanaMove[] {
  const { solana: from } = accountsOf(sandbox, personId);
  const platform = platformAccount.address;
  // The deposit address has to come first, because the plan of a bridge has a recipient too: the
  // one who gets the output in the end, not the one this transaction pays. A swap pays the
  // platform's account.
  const to = bridge?.depositAddress ?? (kind === 'transfer' && recipient ? recipient : platform);
  // A moved price wins over the habit below. Without a bridge neither applies, and swap stays
  // undefined.
  const isMoved = bridge !== undefined && hasPriceMoved(sandbox, personId);
  const isSwapped =
    bridge && hasHabit(sandbox, 'bridge-swaps-by-program', nameBridged(gives.token, gives.amount));
  const swap = isMoved ? 'too-late' : isSwapped ? 'done' : undefined;
  const moves: SolanaMove[] = [{ ...gives, from, to, swap, isLast }];
  // Both sides of a swap stand in one transaction, so neither happens without the other.
  if (kind === 'swap' && gets) moves.push({ ...gets, from: platform, to: from });
  return moves;
}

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
  const { made } = preparations.once(person.id, key, [c.req.path, body], () => {
    // Only the route for swaps names a chain in its path. The other two get 'solana' here, which
    // their plans don't read.
    const planned = plan(sandbox, body, c.req.param('chain') ?? 'solana', person);
    needFunds(sandbox, person.id, planned.gives.token, planned.gives.amount);
    // Made from the person and the key alone, so the id does not depend on when or how often the
    // request comes.
    const id = stableId('operation', person.id, key);
    // Off Solana the text to sign is no chain transaction, only the id and the request's body as
    // JSON.
    const operation: Operation = {
      ...planned,
      id,
      ownerId: person.id,
      createdAt: sandbox.now(),
      expiresAt: sandbox.now() + LIFETIME,
      base64:
        planned.chain === 'solana'
          ? prepareMoves(sandbox, movesOf(sandbox, planned, person.id), id)
          : Buffer.from(JSON.stringify({ operation: id, ...body })).toString('base64'),
      fingerprint: digest('quote', id),
    };
    // Stored last, so a plan that is refused, or a transaction that can't be written, leaves no
    // operation behind.
    operations.set(id, operation);
    return operation;
  });
  return c.json(recordOf(sandbox, made), 201);
}

function transfer(sandbox: Sandbox, body: Json, _chain: string, person: Person): Plan {
  const token = tokenOfAsset(body.asset);
  const recipient = needText(body, 'recipient');
  if (!isSolanaAddress(recipient)) {
    throw new Refusal(400, 'RECIPIENT_INVALID', 'The recipient is not a Solana address.');
  }
  // With sendMax the whole holding of this moment is taken and amountRaw is not read. The amount
  // is fixed here, so money that comes in before the signing stays where it is.
  const amount = body.sendMax === true ? holdingOf(sandbox, person.id, token) : needAmount(body, 'amountRaw');
  // With sendMax the holding can be zero, and there would be nothing to move.
  if (amount <= 0n) throw new Refusal(422, 'INSUFFICIENT_BALANCE', `There is no ${token.symbol} to send.`);
  const isLast = body.sendMax === true && hasHabit(sandbox, 'closes-what-it-empties', token.symbol);
  return { kind: 'transfer', chain: 'solana', gives: { token, amount }, recipient, isLast };
}

function swap(sandbox: Sandbox, body: Json, chain: string): Plan {
  const from = tokenOfAsset(body.inputAsset);
  const to = tokenOfAsset(body.outputAsset);
  // Both tokens have to be on the chain that the path names. What crosses chains goes through the
  // route for bridges.
  if (from.chainID !== chain || to.chainID !== chain || from === to) {
    throw new Refusal(422, 'ROUTE_NOT_FOUND', 'There is no route between these assets.');
  }
  const gives = { token: from, amount: needAmount(body, 'inputAmountRaw') };
  return { kind: 'swap', chain, gives, gets: { token: to, amount: exchange(sandbox, gives, to) } };
}

function bridge(sandbox: Sandbox, body: Json, _chain: string, person: Person): Plan {
  // An id that no chain has gives undefined, which tokenOf passes on, so an unknown chain and an
  // unknown token end in the same refusal.
  const chainOf = (id: unknown) =>
    (Object.keys(CHAINS) as ChainKey[]).find((chain) => CHAINS[chain].relayId === id);
  // The native coin goes by several spellings. An address that isn't listed still stands for it
  // when it is 0x with nothing but zeros, a row of ones, or a word such as solana:native.
  const tokenOf = (chain: ChainKey | undefined, address: string) =>
    chain &&
    (findToken(chain, address) ?? (/^(0x0+|1+|\w+:native)$/.test(address) ? nativeToken(chain) : undefined));
  const from = tokenOf(chainOf(body.originChainId), needText(body, 'originCurrency'));
  const to = tokenOf(chainOf(body.destinationChainId), needText(body, 'destinationCurrency'));
  if (!from || !to) throw new Refusal(422, 'ROUTE_NOT_FOUND', 'No route found for this transfer.');
  const gives = { token: from, amount: needAmount(body, 'inputAmountRaw') };
  const gets = { token: to, amount: exchange(sandbox, gives, to) };
  // The output is fixed from here on: the bridge delivers exactly this amount, however the price
  // moves after the preparation.
  if (gets.amount < needAmount(body, 'minimumOutputAmountRaw')) {
    throw new Refusal(422, 'PRICE_MOVED', 'The price has moved. Please check the new amount.');
  }
  const recipient = needText(body, 'recipient');
  // The time is part of the id, so the same transfer asked for again later, under another key,
  // gets a request and a deposit address of its own.
  const id = `0x${digest('relay', person.id, body, sandbox.now())}`;
  const { evm, solana } = accountsOf(sandbox, person.id);
  // The person's address on the origin chain, which is also where a refund goes.
  const user = from.chainID === 'solana' ? solana : evm;
  const origin = chainTokenOf(from);
  const request: BridgeRequest = {
    id,
    personId: person.id,
    user,
    from: origin,
    to: chainTokenOf(to),
    amount: gives.amount,
    output: gets.amount,
    recipient,
    refundTo: user,
    refund: refundOf(sandbox, origin, gives.amount),
    depositAddress: depositAddressOf(origin, id),
    // What is submitted in time can still take a moment to land.
    expiresAt: sandbox.now() + 2 * LIFETIME,
    nonce: sandbox.now(),
    isAuthorized: true,
    txHashes: [],
  };
  // From now on the bridge's timer looks for the deposit, though nothing has been signed yet.
  bridgeRequests(sandbox).set(id, request);
  return { kind: 'bridge', chain: from.chainID, gives, gets, recipient, bridge: request };
}

function chainTokenOf(token: ListedToken): ChainToken {
  const found = tokenAt(token.chainID, assetNameOf(token));
  // A plain Error, no Refusal: a listed token that its chain doesn't know is a mistake in the
  // catalogue, which the caller can't mend.
  if (!found) throw new Error(`${token.symbol} is on no chain`);
  return found;
}

type Priced = Pick<ListedToken, 'symbol' | 'decimals'>;

/** What an amount is worth in another token, less the fee; rounded down. It may be a little less each time. */
export function exchange(
  sandbox: Sandbox,
  { token, amount }: { token: Priced; amount: bigint },
  to: Priced,
): bigint {
  // Prices become whole numbers, scaled by 1e12, so that the rest is exact; the scale cancels out
  // in the division. For 1000000000 units of a token with 9 decimals at a price of 2, into one
  // with 6 decimals at 1, the result is 1994000: two whole tokens less 0.3 percent.
  const price = (priced: Priced) => BigInt(Math.round(tokenPrice(priced, sandbox.now()) * 1e12));
  const value = amount * price(token) * 10n ** BigInt(to.decimals) * (10_000n - FEE);
  const output = value / (price(to) * 10n ** BigInt(token.decimals) * 10_000n);
  if (!hasHabit(sandbox, 'bridge-price-moves', nameBridged(token, amount))) return output;
  // Takes off a hundred-thousandth for each bridge request so far, up to a hundred of them, which
  // is 0.1 percent. With 40 requests, 1994000 loses 797 and becomes 1993203.
  return output - (output * BigInt(Math.min(bridgeRequests(sandbox).size, 100))) / 100_000n;
}

/** These the bridge carries as they are. Whatever else it takes, it swaps for USDC first, and gives that back. */
export const isCarried = ({ symbol }: Pick<Priced, 'symbol'>): boolean =>
  ['USDC', 'USDC.e', 'pUSD'].includes(symbol);

/**
 * The amount is reckoned when this is called, not when the money goes back. A token that had to be
 * swapped loses the fee in it. Where the origin chain has no USDC, the token itself comes back in
 * full.
 */
export function refundOf(sandbox: Sandbox, from: Currency, amount: bigint): BridgeRequest['refund'] {
  const usdc = CHAIN_TOKENS.find(({ chain, symbol }) => chain === from.chain && symbol === 'USDC');
  if (!usdc || isCarried(from)) return { currency: from, amount };
  return { currency: usdc, amount: exchange(sandbox, { token: from, amount }, usdc) };
}

/** For the habits of the bridge. */
export const nameBridged = ({ symbol }: Pick<Priced, 'symbol'>, amount: bigint): string =>
  `${symbol}: ${amount}`;

function operationOf(sandbox: Sandbox, person: Person, id: string): Operation {
  const operation = platform(sandbox).operations.get(id);
  // An unknown id and somebody else's operation get the same answer, so nobody learns which ids
  // exist.
  if (operation?.ownerId !== person.id) throw notFound('This operation');
  return operation;
}

function submit(sandbox: Sandbox, operation: Operation, body: Json): void {
  const transaction = needText(body, 'signedTransaction');
  // Asked before the expiry, so that sending the same text again stays without effect even when
  // the time is up.
  if (operation.submitted) {
    if (operation.submitted.transaction === transaction) return;
    throw new Refusal(409, 'ALREADY_SUBMITTED', 'This operation has been submitted already.');
  }
  // Nothing is submitted at this point, so the state can only be PREPARED or EXPIRED.
  if (stateOf(sandbox, operation) === 'EXPIRED') {
    throw new Refusal(409, 'OPERATION_EXPIRED', 'The prepared transaction expired.');
  }
  // The fingerprint may be left out; it is compared only when the client sends one.
  if (body.quoteFingerprint !== undefined && body.quoteFingerprint !== operation.fingerprint) {
    throw new Refusal(409, 'QUOTE_MISMATCH', 'The signed transaction belongs to another quote.');
  }
  const { chain, id, ownerId, kind, gives, gets, bridge } = operation;
  const hash =
    chain === 'solana'
      ? completeAndSend(sandbox, transaction, [platformAccount], operation.base64)
      : transactionHash(chain, id, transaction);
  // On Solana the transaction itself moves the money. Elsewhere it is booked here, and for a
  // bridge it has to turn up at the deposit address, because that is where the bridge looks for
  // it.
  if (chain !== 'solana') {
    debit(sandbox, ownerId, gives.token, gives.amount);
    if (bridge) {
      mint(sandbox, gives.token.chainID, bridge.depositAddress, assetNameOf(gives.token), gives.amount);
    }
  }
  // The origin's hash goes in before the bridge adds the one of its delivery or refund.
  bridge?.txHashes.push(hash);
  if (kind === 'swap' && gets && chain !== 'solana') credit(sandbox, ownerId, gets.token, gets.amount);
  // Set at the very end: if sending or debiting throws, the operation still counts as not
  // submitted and can be tried again.
  operation.submitted = { at: sandbox.now(), transaction, hash };
}

function isSolanaAddress(text: string): boolean {
  try {
    // Decoding throws on characters outside the alphabet, which counts as no address, just like a
    // wrong length.
    return base58.decode(text).length === 32;
  } catch {
    return false;
  }
}

const hasSucceeded = (sandbox: Sandbox, hash: string): boolean =>
  solanaState(sandbox).landed.get(hash)?.error === null;

function stateOf(sandbox: Sandbox, { chain, submitted, expiresAt }: Operation): string {
  if (!submitted) return sandbox.now() < expiresAt ? 'PREPARED' : 'EXPIRED';
  if (chain === 'solana') {
    // A transaction that the network has lost can land for as long as it lives.
    const isLost = !solanaState(sandbox).landed.has(submitted.hash);
    // Lost transactions are waited for until 110 seconds after the preparation, which is also when
    // a bridge request made with it runs out.
    if (isLost) return sandbox.now() < expiresAt + LIFETIME ? 'SUBMITTED' : 'EXPIRED';
    if (!hasSucceeded(sandbox, submitted.hash)) return 'FAILED';
  }
  // Counted from the submission, even for a transaction that landed late: SUBMITTED up to 1999 ms,
  // CONFIRMED from 2000, FINALIZED from 8000.
  const age = sandbox.now() - submitted.at;
  if (age < CONFIRMED_AFTER) return 'SUBMITTED';
  return age < FINALIZED_AFTER ? 'CONFIRMED' : 'FINALIZED';
}

function recordOf(sandbox: Sandbox, operation: Operation): Json {
  const state = stateOf(sandbox, operation);
  const quote = { base64: operation.base64, quoteFingerprint: operation.fingerprint };
  // The text to sign is handed out only while it can still be submitted. A retry is called safe
  // only once the operation has expired, not when it has failed.
  return {
    operationId: operation.id,
    kind: operation.kind,
    state,
    expiresAt: new Date(operation.expiresAt).toISOString(),
    safeToRetry: state === 'EXPIRED',
    ...(state === 'PREPARED' && { transaction: quote }),
    ...(operation.submitted && { transactionHash: operation.submitted.hash }),
    ...(operation.bridge && { requestId: operation.bridge.id }),
    ...(operation.kind === 'transfer' && { senderAmountRaw: String(operation.gives.amount) }),
    ...(operation.gets && { outputAmountRaw: String(operation.gets.amount) }),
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
