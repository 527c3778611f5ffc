/*
 * Plays the sponsor who pays the network fees of a person's transactions. A request becomes an
 * intent, which waits for a signature; submit then debits what the calls spend and records a hash,
 * and the records shown to the app derive their status from the clock. The intent routes and the
 * older gasless ones share the same create and submit steps. Intents, repeat keys and delegated
 * accounts are kept per sandbox, and an intent has to exist before it can be submitted.
 */
import type { Context } from 'hono';
import { type Person, requireCaller } from '../../people.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import {
  backend,
  bodyOf,
  createRepeats,
  digest,
  type Json,
  needText,
  notFound,
  Refusal,
  stableId,
} from '../api.ts';
import { CHAINS, type ChainKey, findToken, nativeToken } from '../tokens/catalogue.ts';
import { addressesOf, debit, needFunds, solanaAddress, transactionHash } from './holdings.ts';

/** Prepared intents wait this long for their signature. */
const LIFETIME = 120_000;
/**
 * Milliseconds after submission during which a transaction still counts as "SIGNED".
 */
const CONFIRMED_AFTER = 2500;
/**
 * Derived from a fixed text, so the address handed out in authorizationData is the one
 * isAuthorization expects back.
 */
const SPONSOR_CONTRACT = `0x${digest('sponsor contract').slice(0, 40)}`;
const TREASURY = `0x${digest('treasury').slice(0, 40)}`;

interface Call {
  to: string;
  data: string;
  /**
   * A decimal number as text, in the smallest unit of the coin; isCall makes sure of the digits
   * before BigInt reads them.
   */
  value: string;
}

interface Intent {
  id: string;
  ownerId: string;
  chain: ChainKey;
  txType: string;
  calls: Call[];
  /**
   * Settled when the intent is made. A delegation that follows from another intent does not change
   * it.
   */
  needsDelegation: boolean;
  expiresAt: number;
  /**
   * Absent until submit has gone through. The signature is kept to recognise a repeat; the hash is
   * what the app sees.
   */
  submitted?: { at: number; signature: string; hash: string };
}

const sponsor = defineState(() => ({
  intents: new Map<string, Intent>(),
  creations: createRepeats<Intent>(),
  /** "person/chain" of accounts that run the sponsor's contract already. */
  delegated: new Set<string>(),
}));

export function sponsorship(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    const evmChains = (Object.keys(CHAINS) as ChainKey[]).filter((key) => key !== 'solana');
    routes.get('/v2/evm-sponsorship/capabilities', (c) =>
      c.json({
        enabled: true,
        chains: evmChains.map((key) => ({
          chainId: CHAINS[key].relayId,
          txTypes: ['token_send', 'swap', 'approve'],
        })),
      }),
    );
    routes.post('/v2/evm-sponsorship/intents', async (c) => {
      const person = requireCaller(sandbox, c);
      // The prefix keeps this key apart from the same header value on the Solana route, since both
      // share one store of repeats.
      return c.json(
        evmRecord(sandbox, createEvm(sandbox, person, await bodyOf(c), `evm:${needKey(c)}`)),
        201,
      );
    });
    routes.get('/v2/evm-sponsorship/intents/:id', (c) => c.json(evmRecord(sandbox, intentOf(sandbox, c))));
    routes.post('/v2/evm-sponsorship/intents/:id/submissions', async (c) => {
      const intent = intentOf(sandbox, c);
      const body = await bodyOf(c);
      const signature = needText(body, 'innerSignature');
      // 65 bytes in hex: 130 digits after "0x".
      if (!/^0x[0-9a-f]{130}$/i.test(signature)) {
        throw new Refusal(400, 'SIGNATURE_INVALID', 'The signature is invalid.');
      }
      // An account that already runs the sponsor's contract needs no authorization, so whatever is
      // sent in its place is ignored.
      if (intent.needsDelegation && !isAuthorization(body.authorization)) {
        throw new Refusal(400, 'AUTHORIZATION_INVALID', 'The delegation authorization is invalid.');
      }
      submit(sandbox, intent, signature);
      return c.json(evmRecord(sandbox, intent));
    });

    routes.get('/v2/solana-sponsorship/capabilities', (c) =>
      c.json({ enabled: true, operations: ['transfer', 'close_accounts'] }),
    );
    routes.post('/v2/solana-sponsorship/intents', async (c) => {
      const person = requireCaller(sandbox, c);
      const { operation } = await bodyOf(c);
      if (typeof operation !== 'object' || operation === null) {
        throw new Refusal(400, 'INVALID_REQUEST', 'operation is required.');
      }
      // With no calls, submitting a Solana intent debits nothing; only its status and hash change.
      const intent = create(sandbox, person, `solana:${needKey(c)}`, operation, () => ({
        chain: 'solana',
        txType: 'solana',
        calls: [],
      }));
      return c.json(solanaRecord(sandbox, intent), 201);
    });
    routes.get('/v2/solana-sponsorship/intents/:id', (c) =>
      c.json(solanaRecord(sandbox, intentOf(sandbox, c))),
    );
    routes.post('/v2/solana-sponsorship/intents/:id/submissions', async (c) => {
      const intent = intentOf(sandbox, c);
      const signature = needText(await bodyOf(c), 'userSignatureBase64');
      // The length is measured after decoding: a Solana signature has 64 bytes, whatever the
      // length of its base64 text.
      if (Buffer.from(signature, 'base64').length !== 64) {
        throw new Refusal(400, 'SIGNATURE_INVALID', 'The signature is invalid.');
      }
      submit(sandbox, intent, signature);
      return c.json(solanaRecord(sandbox, intent));
    });

    // The older endpoints do in two requests what an intent does in many.
    routes.post('/gasless/prepare', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      // The clock in the key makes each later preparation a new intent, even for an equal body.
      const intent = createEvm(sandbox, person, body, `prepare:${digest(body, sandbox.now())}`);
      return c.json({ success: true, ...evmRecord(sandbox, intent) });
    });
    routes.post('/gasless/relay', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const signature = needText(body, 'innerSignature');
      // The key covers the whole body with its signature, so an identical repeat finds the same
      // intent, and submit returns without debiting again. The signature is left out of the
      // request itself, which describes only what is to be done.
      const intent = createEvm(
        sandbox,
        person,
        { ...body, innerSignature: undefined },
        `relay:${digest(body)}`,
      );
      submit(sandbox, intent, signature);
      return c.json({ success: true, txHash: intent.submitted?.hash });
    });
    routes.get('/gasless/evm/config', (c) => c.json({ enabled: true, treasuryAddress: TREASURY }));
    routes.get('/gasless/solana/moonpay/config', (c) =>
      c.json({ publicKey: solanaAddress('moonpay fee payer') }),
    );
    routes.post('/gasless/solana/moonpay/relay', async (c) => {
      requireCaller(sandbox, c);
      const body = await bodyOf(c);
      needText(body, 'transactionId');
      // The signature follows from the transaction text, so relaying the same text again gives the
      // same answer.
      return c.json({ signature: transactionHash('solana', needText(body, 'transactionBase64')) });
    });
  });
}

function needKey(c: Context): string {
  const key = c.req.header('idempotency-key');
  // Accepts 1 to 128 letters, digits and the signs . _ : -, so "order:7" passes while "order 7" is
  // refused for its space.
  if (key && /^[A-Za-z0-9._:-]{1,128}$/.test(key)) return key;
  throw new Refusal(400, 'INVALID_REQUEST', 'A valid Idempotency-Key header is required.');
}

function intentOf(sandbox: Sandbox, c: Context): Intent {
  const person = requireCaller(sandbox, c);
  const intent = sponsor(sandbox).intents.get(c.req.param('id') ?? '');
  // An unknown id and an intent of somebody else get the same answer, so a caller does not learn
  // that the other one exists.
  if (intent?.ownerId !== person.id) throw notFound('This sponsorship');
  return intent;
}

function create(
  sandbox: Sandbox,
  person: Person,
  key: string,
  request: unknown,
  plan: () => Pick<Intent, 'chain' | 'txType' | 'calls'>,
): Intent {
  const { intents, creations, delegated } = sponsor(sandbox);
  return creations.once(person.id, key, request, () => {
    // The plan runs first and may throw; then no intent has been stored under this id.
    const planned = plan();
    // The id comes from person and key alone. Delegation is asked for once per person and EVM
    // chain, and never on Solana.
    const intent: Intent = {
      ...planned,
      id: stableId('intent', person.id, key),
      ownerId: person.id,
      needsDelegation: planned.chain !== 'solana' && !delegated.has(`${person.id}/${planned.chain}`),
      expiresAt: sandbox.now() + LIFETIME,
    };
    intents.set(intent.id, intent);
    return intent;
  }).made;
}

function createEvm(sandbox: Sandbox, person: Person, body: Json, key: string): Intent {
  return create(sandbox, person, key, body, () => {
    // The comparison is strict: a chainId sent as text matches nothing and ends in the 422 below.
    const chain = (Object.keys(CHAINS) as ChainKey[]).find((one) => CHAINS[one].relayId === body.chainId);
    if (!chain || chain === 'solana')
      throw new Refusal(422, 'CHAIN_NOT_SUPPORTED', 'This chain is not supported.');
    const calls = Array.isArray(body.calls) ? (body.calls as Call[]) : [];
    // The length needs its own check, because every() is true for an empty list.
    if (calls.length === 0 || !calls.every(isCall)) {
      throw new Refusal(400, 'INVALID_REQUEST', 'calls must list at least one call.');
    }
    for (const [token, amount] of spentBy(chain, calls)) needFunds(sandbox, person.id, token, amount);
    return { chain, txType: needText(body, 'txType'), calls };
  });
}

/**
 * The calls come straight from the request, so their declared type proves nothing yet. data must
 * consist of whole bytes, and a bare "0x" is allowed; value must be decimal digits.
 */
const isCall = (call: Call) =>
  /^0x[0-9a-f]{40}$/i.test(call?.to) && /^0x([0-9a-f]{2})*$/i.test(call.data) && /^\d+$/.test(call.value);

/** What the calls take from the wallet: coins, and tokens that are transferred. */
function spentBy(chain: ChainKey, calls: readonly Call[]) {
  return calls.flatMap(({ to, data, value }) => {
    // 0xa9059cbb is the selector of the ERC-20 transfer function. For other functions, or a
    // contract that findToken does not know, only the coins count.
    const token = data.startsWith('0xa9059cbb') ? findToken(chain, to) : undefined;
    const coins = BigInt(value) > 0n ? [[nativeToken(chain), BigInt(value)] as const] : [];
    // "0x" and the selector take 10 characters and the recipient 64, so the amount is at 74 to
    // 138. A word ending in 0f4240 with zeros before it means 1000000 units. One call can spend
    // both coins and tokens.
    return token ? [...coins, [token, BigInt(`0x${data.slice(74, 138)}`)] as const] : coins;
  });
}

function isAuthorization(value: unknown): boolean {
  const { contractAddress, r, s, yParity } = (value ?? {}) as Json;
  const isWord = (word: unknown) => typeof word === 'string' && /^0x[0-9a-f]{64}$/i.test(word);
  // The address must match to the letter case, and yParity must be a number: "1" as text is
  // refused.
  return contractAddress === SPONSOR_CONTRACT && isWord(r) && isWord(s) && (yParity === 0 || yParity === 1);
}

/** Done once, however often it is asked for with the same signature. */
function submit(sandbox: Sandbox, intent: Intent, signature: string): void {
  // Repeats are settled before expiry, so asking again with the same signature still succeeds
  // after the intent has run out. Another signature is a conflict.
  if (intent.submitted) {
    if (intent.submitted.signature === signature) return;
    throw new Refusal(409, 'IDEMPOTENCY_CONFLICT', 'This transaction has been submitted already.');
  }
  if (sandbox.now() >= intent.expiresAt) throw new Refusal(409, 'INTENT_EXPIRED', 'The request has expired.');
  for (const [token, amount] of spentBy(intent.chain, intent.calls))
    debit(sandbox, intent.ownerId, token, amount);
  // The next intent of this person on this chain will no longer ask for an authorization.
  sponsor(sandbox).delegated.add(`${intent.ownerId}/${intent.chain}`);
  // Set after the debits, so an intent whose debit throws does not count as submitted.
  intent.submitted = { at: sandbox.now(), signature, hash: transactionHash(intent.chain, intent.id) };
}

function statusOf(sandbox: Sandbox, { submitted, expiresAt }: Intent): string {
  // Submitted at 1000, an intent is "SIGNED" up to 3499 and "CONFIRMED" from 3500. Once submitted
  // it cannot become "EXPIRED".
  if (submitted) return sandbox.now() - submitted.at < CONFIRMED_AFTER ? 'SIGNED' : 'CONFIRMED';
  return sandbox.now() < expiresAt ? 'PREPARED' : 'EXPIRED';
}

function evmRecord(sandbox: Sandbox, intent: Intent): Json {
  const { relayId: chainId } = CHAINS[intent.chain];
  // All hashes derive from the intent's id, so reading the record again gives the same ones to
  // sign. authHash and authorizationData are either both present or both null.
  return {
    intentId: intent.id,
    status: statusOf(sandbox, intent),
    chainId,
    txType: intent.txType,
    userAddress: addressesOf(sandbox, intent.ownerId).evm,
    ethSignedHash: `0x${digest('inner hash', intent.id)}`,
    expiresAt: new Date(intent.expiresAt).toISOString(),
    needs7702: intent.needsDelegation,
    authHash: intent.needsDelegation ? `0x${digest('delegation', intent.id)}` : null,
    authorizationData: intent.needsDelegation
      ? { chainId, contractAddress: SPONSOR_CONTRACT, nonce: 0 }
      : null,
    txHash: intent.submitted?.hash ?? null,
    errorCode: null,
    failureReason: null,
  };
}

function solanaRecord(sandbox: Sandbox, intent: Intent): Json {
  // signature is the transaction's hash from submit, not the signature that the person sent.
  return {
    intentId: intent.id,
    status: statusOf(sandbox, intent),
    transactionBase64: Buffer.from(digest('sponsored', intent.id)).toString('base64'),
    expiresAt: new Date(intent.expiresAt).toISOString(),
    signature: intent.submitted?.hash ?? null,
  };
}
