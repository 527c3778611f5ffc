/*
 * Prepares batches of EVM calls for people, checks the owner's signature and sends them from the
 * sponsor's account. create stores an intent together with the batch number and nonce it was
 * prepared for; submit refuses it if either has moved on since, then sends the transaction and
 * notes its hash. recordOf turns an intent into the answer and asks the chain how the transaction
 * is doing each time. The newer routes find an intent by its id, while the older ones find it
 * again through a key computed from the request itself.
 */
import type { Hex } from 'viem';
import { hashAuthorization } from 'viem/utils';
import { backend, bodyOf, digest, type Json, needKey, needText, Refusal, stableId } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { findTransaction, isMined, nonceOf } from '../../world/chains/evm/chain.ts';
import { delegationOf } from '../../world/chains/evm/contracts.ts';
import { type Authorization, keyAccount, sendFrom } from '../../world/chains/evm/keyAccounts.ts';
import { type EvmChainName, type Network, networkById } from '../../world/chains/evm/networks.ts';
import { recoverSigner, signerOf } from '../../world/chains/evm/signatures.ts';
import { needFunds } from '../../world/money/holdings.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import { findToken, nativeToken } from '../../world/tokens/catalogue.ts';
import { defineIntents } from './intents.ts';
import {
  batchesOf,
  type Call,
  deploySponsorContract,
  encodeExecution,
  hashToSign,
  SPONSOR_CONTRACT,
} from './sponsorContract.ts';

/** Prepared intents wait this long for their signature. */
const LIFETIME = 120_000;
/**
 * Milliseconds that a mined transaction still reads SIGNED before it counts as CONFIRMED.
 */
const CONFIRMED_AFTER = 1000;
const SPONSORED: readonly EvmChainName[] = ['bsc', 'base', 'robinhood'];
const GAS = 2_000_000n;

/**
 * This account sends the transactions, so it pays the gas and the person's account needs no coins
 * for that.
 */
const sponsor = keyAccount('sponsor');
const treasury = keyAccount('sponsorship fees').address;

interface Intent {
  id: string;
  ownerId: string;
  network: Network;
  txType: string;
  calls: Call[];
  account: string;
  /** Which of the account's batches this is; a later one makes it stale. */
  batch: number;
  /** The account's nonce, when it does not run the sponsor's contract yet. */
  delegationNonce?: number;
  /**
   * Checked only until a submission succeeds; after that the transaction's own progress decides
   * the status.
   */
  expiresAt: number;
  submitted?: { signature: string; hash: Hex };
}

const { intents, intentOf } = defineIntents<Intent>();

/** Sends EVM transactions for people and pays their gas: each is a batch of calls that the person has signed. */
export function sponsorship(sandbox: Sandbox): void {
  // People's accounts delegate to this contract, so it has to be on the networks before a batch
  // can run.
  deploySponsorContract(sandbox);
  backend(sandbox, (routes) => {
    routes.get('/v2/evm-sponsorship/capabilities', (c) =>
      c.json({
        enabled: true,
        chains: SPONSORED.map((name) => ({
          chainId: networkId(name),
          txTypes: ['token_send', 'swap', 'approval', 'bridge'],
        })),
      }),
    );
    routes.post('/v2/evm-sponsorship/intents', async (c) => {
      const person = requireCaller(sandbox, c);
      const intent = create(sandbox, person, await bodyOf(c), needKey(c));
      return c.json(recordOf(sandbox, intent), 201);
    });
    routes.get('/v2/evm-sponsorship/intents/:id', (c) => c.json(recordOf(sandbox, intentOf(sandbox, c))));
    routes.post('/v2/evm-sponsorship/intents/:id/submissions', async (c) => {
      const intent = intentOf(sandbox, c);
      const { innerSignature, authorization } = await bodyOf(c);
      submit(sandbox, intent, innerSignature, authorization);
      return c.json(recordOf(sandbox, intent));
    });

    // The older endpoints: one request prepares, the next one sends what was prepared last for these calls.
    routes.post('/gasless/prepare', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      return c.json({ success: true, ...recordOf(sandbox, create(sandbox, person, body, oldKey(body))) });
    });
    routes.post('/gasless/relay', async (c) => {
      const person = requireCaller(sandbox, c);
      // The signature fields are taken out because the key is a digest of the rest. The remaining
      // request has to match the prepared one, or the key differs and create makes a new intent
      // instead of finding the old one.
      const { innerSignature, authorization, ...request } = await bodyOf(c);
      const intent = create(sandbox, person, request, oldKey(request));
      submit(sandbox, intent, innerSignature, authorization);
      return c.json({ success: true, txHash: intent.submitted?.hash });
    });
    routes.get('/gasless/evm/config', (c) => c.json({ enabled: true, treasuryAddress: treasury }));
  });
}

/**
 * These requests bring no key of their own, so their content serves as one. The prefix marks such
 * keys as coming from the older endpoints.
 */
const oldKey = (request: Json) => `old:${digest(request)}`;

/**
 * Searches the three ids for the one whose network has this name, and gives undefined if none has.
 */
const networkId = (name: EvmChainName) =>
  [56, 8453, 4663].find((chainId) => networkById(chainId)?.name === name);

/**
 * All checks run inside the function given to once, before the intent is stored. A refused request
 * throws there and so leaves nothing in byId.
 */
function create(sandbox: Sandbox, person: Person, body: Json, key: string): Intent {
  const { byId, creations } = intents(sandbox);
  return creations.once(person.id, key, body, () => {
    const network = networkById(Number(body.chainId));
    if (!network || !SPONSORED.includes(network.name)) {
      throw new Refusal(422, 'CHAIN_NOT_SUPPORTED', 'This chain is not supported.');
    }
    const calls = Array.isArray(body.calls) ? (body.calls as Call[]) : [];
    // An empty list is refused separately, because every() is true for it. Anything that is not an
    // array has become an empty list by now.
    if (calls.length === 0 || !calls.every(isCall)) {
      throw new Refusal(400, 'INVALID_REQUEST', 'calls must list at least one call.');
    }
    needMoney(sandbox, person, network, calls);
    const account = accountsOf(sandbox, person.id).evm;
    const isDelegated = delegationOf(sandbox, network.name, account) === SPONSOR_CONTRACT;
    // Batch and nonce are recorded as they are now, and submit compares them with the later
    // values. The nonce is left out when the account already runs the sponsor's contract, and its
    // absence later means that no authorization is needed.
    const intent: Intent = {
      id: stableId('intent', person.id, key),
      ownerId: person.id,
      network,
      txType: needText(body, 'txType'),
      calls,
      account,
      batch: batchesOf(sandbox, network.name, account),
      ...(!isDelegated && { delegationNonce: nonceOf(sandbox, network, account, true) }),
      expiresAt: sandbox.now() + LIFETIME,
    };
    byId.set(intent.id, intent);
    return intent;
  }).made;
}

/**
 * The optional chaining covers null entries: their missing address fails the first pattern, so the
 * other fields are not read. Data must be whole bytes, with a bare 0x allowed, and value must be
 * decimal digits, which BigInt can read later on.
 */
const isCall = (call: Call) =>
  /^0x[0-9a-f]{40}$/i.test(call?.to) && /^0x([0-9a-f]{2})*$/i.test(call.data) && /^\d+$/.test(call.value);

/** Looks, before anybody signs, whether the coins and tokens that the calls take are there. */
function needMoney(sandbox: Sandbox, person: Person, { name }: Network, calls: readonly Call[]): void {
  if (name === 'arbitrum') return;
  // Amounts are added up per token before they are compared with the holdings. Two transfers of 60
  // from a balance of 100 would each pass alone, but together they need 120.
  const needed = new Map<ReturnType<typeof nativeToken>, bigint>();
  const add = (token: ReturnType<typeof nativeToken>, amount: bigint) =>
    needed.set(token, (needed.get(token) ?? 0n) + amount);
  for (const { to, data, value } of calls) {
    if (BigInt(value) > 0n) add(nativeToken(name), BigInt(value));
    // This is the selector of the ERC-20 transfer function. After 0x (2 characters), the selector
    // (8) and the padded recipient (64), the amount takes the 64 characters from 74 to 138. Other
    // calls to tokens add nothing to the sum.
    const token = data.startsWith('0xa9059cbb') ? findToken(name, to) : undefined;
    if (token) add(token, BigInt(`0x${data.slice(74, 138)}`));
  }
  for (const [token, amount] of needed) needFunds(sandbox, person.id, token, amount);
}

/** Sent once, however often it is asked for with the same signature. */
function submit(sandbox: Sandbox, intent: Intent, signature: unknown, authorization: unknown): void {
  const { network, account, submitted, batch, calls, delegationNonce } = intent;
  // This comes before the check of the expiry, so repeating a successful submission after the
  // deadline still gets its answer. A different signature is a conflict, as the transaction is
  // already on its way.
  if (submitted) {
    if (submitted.signature === signature) return;
    throw new Refusal(409, 'IDEMPOTENCY_CONFLICT', 'This transaction has been submitted already.');
  }
  if (sandbox.now() >= intent.expiresAt) throw new Refusal(409, 'INTENT_EXPIRED', 'The request has expired.');
  // Addresses may differ in the case of their letters, so both sides are lowered. A signer that
  // could not be recovered is undefined and matches nothing.
  const isOurs = (signer: string | undefined) => signer?.toLowerCase() === account.toLowerCase();
  if (!isOurs(signerOf(hashOf(intent), String(signature) as Hex))) {
    throw new Refusal(400, 'SIGNATURE_INVALID', 'The signature is invalid.');
  }
  // If this was prepared as batch 3 and another batch has run since, the account is at 4 and the
  // contract would reject the signature. A moved nonce would likewise make the authorization
  // useless, so both are refused before any gas is spent.
  const isStale =
    batchesOf(sandbox, network.name, account) !== batch ||
    (delegationNonce !== undefined && nonceOf(sandbox, network, account, true) !== delegationNonce);
  if (isStale) throw new Refusal(409, 'STALE_INTENT', 'The wallet has changed since this was prepared.');
  const delegation =
    delegationNonce === undefined ? undefined : readAuthorization(authorization, network, delegationNonce);
  if (delegation && !isOurs(recoverSigner(hashAuthorization(delegation), delegation))) {
    throw new Refusal(400, 'AUTHORIZATION_INVALID', 'The delegation authorization is invalid.');
  }
  // The transaction goes to the person's own account, whose delegated code unpacks and runs the
  // calls. With an authorization, the delegation takes effect before the call does, so a first
  // batch can set it up and use it at once.
  const hash = sendFrom(sandbox, network, sponsor, {
    to: account,
    data: encodeExecution(calls, signature as Hex),
    gas: GAS,
    authorization: delegation,
  });
  // Set only after sendFrom has returned, so an error thrown there leaves the intent open for
  // another try.
  intent.submitted = { signature: String(signature), hash };
}

/**
 * Accepts only the delegation that recordOf asked for: same contract, chain and nonce. It checks
 * the form of the signature; submit then checks who signed.
 */
function readAuthorization(value: unknown, { chainId }: Network, nonce: number): Authorization {
  // A missing authorization becomes an empty object, which fails the comparison below and gives a
  // 400 instead of a type error.
  const given = (value ?? {}) as Json;
  const isWord = (word: unknown) => typeof word === 'string' && /^0x[0-9a-f]{64}$/i.test(word);
  const isExpected =
    String(given.contractAddress).toLowerCase() === SPONSOR_CONTRACT &&
    given.chainId === chainId &&
    given.nonce === nonce &&
    isWord(given.r) &&
    isWord(given.s) &&
    (given.yParity === 0 || given.yParity === 1);
  if (!isExpected) {
    throw new Refusal(400, 'AUTHORIZATION_INVALID', 'The delegation authorization is invalid.');
  }
  const { r, s, yParity } = given as { r: Hex; s: Hex; yParity: number };
  return { chainId, address: SPONSOR_CONTRACT, nonce, r, s, yParity };
}

/**
 * Used both for the hash handed out and for the check of the signature, so the two cannot drift
 * apart.
 */
const hashOf = ({ network, account, batch, calls }: Intent) =>
  hashToSign(network.name, account, batch, calls);

/**
 * Works the status out on each read. A transaction that is not found or not mined yet reads
 * SIGNED, a reverted one FAILED without further waiting, and a successful one turns CONFIRMED 1000
 * milliseconds after it was mined.
 */
function stateOf(sandbox: Sandbox, { submitted, network, expiresAt }: Intent): Json {
  if (!submitted) return { status: sandbox.now() < expiresAt ? 'PREPARED' : 'EXPIRED' };
  const found = findTransaction(sandbox, network, submitted.hash);
  if (!found || !isMined(found)) return { status: 'SIGNED' };
  if (found.status === 0) {
    const failureReason = 'The network has undone the sponsored transaction.';
    return { status: 'FAILED', errorCode: 'TRANSACTION_REVERTED', failureReason };
  }
  return { status: sandbox.now() - found.minedAt < CONFIRMED_AFTER ? 'SIGNED' : 'CONFIRMED' };
}

function recordOf(sandbox: Sandbox, intent: Intent): Json {
  const { id, network, txType, account, delegationNonce: nonce, expiresAt, submitted } = intent;
  // Compared with undefined because 0 is a real nonce: an account that has sent nothing still
  // needs its delegation.
  const delegation =
    nonce === undefined
      ? null
      : { chainId: network.chainId, contractAddress: SPONSOR_CONTRACT as string, nonce };
  // The spread of stateOf has to stay last, since its error fields for a failed transaction
  // replace the nulls above it.
  return {
    intentId: id,
    chainId: network.chainId,
    txType,
    userAddress: account,
    ethSignedHash: hashOf(intent),
    expiresAt: new Date(expiresAt).toISOString(),
    needs7702: delegation !== null,
    authHash:
      delegation &&
      hashAuthorization({
        chainId: network.chainId,
        contractAddress: SPONSOR_CONTRACT,
        nonce: delegation.nonce,
      }),
    authorizationData: delegation,
    txHash: submitted?.hash ?? null,
    errorCode: null,
    failureReason: null,
    ...stateOf(sandbox, intent),
  };
}
