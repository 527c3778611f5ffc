/*
 * Redeems decided positions in two requests. Prepare reads the claim, builds the calls, picks what
 * has to be signed and keeps all of it by person; execute finds that preparation by its nonce,
 * checks that the body repeats its terms, checks the signature and sends the claim. There are two
 * forms, a typed batch for a deposit wallet and a transaction hash for a Safe, and the one chosen
 * at prepare holds for execute. Due redemptions are paid on a tick and again before either request
 * reads the account.
 */
import { type Hex, hashMessage, hashTypedData } from 'viem';
import { backend, bodyOf, type Json, needText, notFound, Refusal } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { depositWalletBatch } from '../../../world/money/signatures.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { profileOf } from '../../../world/people/profiles.ts';
import { deployConditionalTokens } from '../../../world/venue/conditionalTokens.ts';
import {
  type Claim,
  nextSafeNonce,
  payDueRedemptions,
  type Redemption,
  readClaim,
  redemptionSteering,
  sendRedemption,
  steerRedemptions,
  USUAL_REDEMPTIONS,
} from '../../../world/venue/redemptions.ts';
import { needTurn } from '../../../world/venue/relayer.ts';
import { hashOfSafe, safeTransactionOf } from '../../../world/venue/safeTransactions.ts';
import { redemptionOf } from '../../../world/venue/venueCalls.ts';
import { needSignature } from '../../../world/venue/venueSigning.ts';
import { walletNonce } from '../../../world/venue/venueWallet.ts';

const PATH = '/v1/predictions/redeem';

interface Preparation {
  claim: Claim;
  /** What the signature is made over. */
  signed: Hex;
  /** What the execute request must repeat, where it names it. */
  terms: Json;
  /** What it must repeat in any case. */
  required: Json;
  /**
   * The next nonce at the time of preparing, and what execute looks the preparation up by.
   */
  nonce: number;
  /** The Safe whose nonce it is. */
  safe: Hex | undefined;
  /**
   * Set when execute sends it. A Safe preparation that has this is refused a second time.
   */
  sent?: Redemption;
}

/** By person. */
const preparations = defineState(() => new Map<string, Preparation[]>());
/**
 * Keyed by person and idempotency key together, so two people may use the same key.
 */
const sentByKey = defineState(() => new Map<string, Redemption>());

/** Redeeming on the venue with the backend's help. */
export function venueRedemptions(sandbox: Sandbox): void {
  deployConditionalTokens(sandbox);
  sandbox.onTick(200, () => payDueRedemptions(sandbox));

  backend(sandbox, (routes) => {
    routes.post(`${PATH}/prepare`, async (c) =>
      c.json(prepare(sandbox, requireCaller(sandbox, c), await bodyOf(c))),
    );
    routes.post(`${PATH}/execute`, async (c) => {
      const person = requireCaller(sandbox, c);
      // Terms and signature are checked before the key is looked up, so a repeat has to be
      // complete and signed as well.
      const preparation = await needSigned(sandbox, person, await bodyOf(c));
      const key = c.req.header('x-idempotency-key');
      const name = `${person.id}/${key}`;
      // Runs before the earlier redemption's state is read below.
      payDueRedemptions(sandbox);
      const first = key ? sentByKey(sandbox).get(name) : undefined;
      // A repeat gets the first hash back, unless that redemption reverted; then the same key may
      // send again.
      if (first && first.state !== 'reverted') return c.json({ success: true, hash: first.hash });
      const { safe, nonce } = preparation;
      // Either form must pass its nonce check before anything is sent: needTurn for a deposit
      // wallet, a comparison with the next nonce for a Safe.
      if (!safe) needTurn(sandbox, addressesOf(sandbox, person.id).venue, nonce);
      else if (preparation.sent || nonce !== nextSafeNonce(sandbox, safe)) {
        throw new Refusal(409, 'NONCE_USED', 'This nonce has already been used.');
      }
      preparation.sent = sendRedemption(sandbox, preparation.claim, safe);
      sentByKey(sandbox).set(name, preparation.sent);
      return c.json({ success: true, hash: preparation.sent.hash });
    });
  });

  addLever(sandbox, {
    path: '/redemptions',
    name: 'Steer redemptions',
    about: 'From now on redemptions revert, pay later, cost a fee, or are signed in the other form.',
    fields: {
      ending: field.optional(field.oneOf('They are', ['paid', 'reverted'])),
      delayMs: field.optional(field.number('After (ms)', { example: '10000' })),
      feeBps: field.optional(field.number('Fee (basis points)', { example: '100' })),
      form: field.optional(field.oneOf('Signed as by', ['deposit', 'safe'])),
    },
    // What is left out goes back to normal: no ending means paid, no fee means zero, and no form
    // lets the person's wallet type decide. A fee of 100 basis points is one percent.
    run({ ending, delayMs = USUAL_REDEMPTIONS.delayMs, feeBps = 0, form }) {
      steerRedemptions(sandbox, {
        reverts: ending === 'reverted',
        delayMs,
        feeBps: Math.round(feeBps),
        form,
      });
      return { message: 'Redemptions are steered.' };
    },
  });
  addLever(sandbox, {
    path: '/redemptions',
    method: 'DELETE',
    name: 'Let redemptions go as usual',
    about: 'Ends the steering of redemptions.',
    fields: {},
    run() {
      steerRedemptions(sandbox, USUAL_REDEMPTIONS);
      return { message: 'Redemptions go as usual.' };
    },
  });
}

function prepare(sandbox: Sandbox, person: Person, body: Json): Json {
  const { tokenId, negativeRisk, amounts } = body;
  const conditionId = needText(body, 'conditionId');
  payDueRedemptions(sandbox);
  // Amounts may be left out unless negativeRisk is set; then readAmounts refuses their absence.
  const claim = readClaim(sandbox, person.id, {
    conditionId,
    tokenId: typeof tokenId === 'string' ? tokenId : undefined,
    amounts: amounts === undefined && !negativeRisk ? undefined : readAmounts(amounts),
  });
  // The flag is optional, but once given it has to agree with the market.
  if (negativeRisk !== undefined && negativeRisk !== claim.parts[0]?.position.place.market.negRisk) {
    throw new Refusal(400, 'INVALID_REQUEST', 'negativeRisk does not match the market.');
  }

  const own = preparations(sandbox).get(person.id) ?? [];
  // A new list is stored before it is filled; the push further down reaches the map because it is
  // the same array.
  preparations(sandbox).set(person.id, own);
  const proxyAddress = addressesOf(sandbox, person.id).venue as Hex;
  // A steered form wins over the wallet type in the profile.
  const isSafe =
    (redemptionSteering(sandbox).form ?? profileOf(sandbox, person).polymarketWalletType) === 'safe';
  // Preparing does not take the nonce, so two preparations in a row can carry the same one.
  const nonce = isSafe ? nextSafeNonce(sandbox, proxyAddress) : walletNonce(sandbox, proxyAddress);
  // Unix seconds as text, one hour ahead: at 1000 seconds it reads 4600.
  const deadline = String(Math.floor(sandbox.now() / 1000) + 3600);
  const negRisk = claim.parts[0]?.position.place.market.negRisk === true;
  // When the fee is kept in shares, this says whose, of which token and how many. Otherwise it is
  // falsy and the plain fee goes into the calls.
  const kept = claim.feeShares && { from: proxyAddress, tokenId: String(tokenId), units: claim.feeShares };
  const calls = redemptionOf({ conditionId, negRisk }, kept || claim.fee, claim.parts);
  const typedData = depositWalletBatch(proxyAddress, String(nonce), deadline, calls);
  const safeHash = hashOfSafe(proxyAddress, calls, nonce);
  // In whole units, from shares if the fee is kept in them: 2_500_000n becomes 2.5. Without a fee
  // it is undefined, so execute must not name one either.
  const feeShares = claim.fee > 0n ? Number(claim.feeShares ?? claim.fee) / 1e6 : undefined;
  // In the Safe form the client gets the bare hash and signs it as a personal message, so the
  // prefixed hash is kept here. In the other form it is the typed data's own hash.
  own.push({
    claim,
    signed: isSafe ? hashMessage({ raw: safeHash }) : hashTypedData(typedData),
    terms: {
      conditionId,
      tokenId,
      proxyAddress,
      deadline: isSafe ? undefined : deadline,
      walletType: isSafe ? undefined : 'deposit',
    },
    required: { negativeRisk, amounts, feeShares, shareBalance: feeShares && body.shareBalance },
    nonce,
    safe: isSafe ? proxyAddress : undefined,
  });
  return {
    proxyAddress,
    ...(feeShares && { fee: { amount: feeShares } }),
    ...(isSafe
      ? { hashToSign: safeHash, safeTransaction: safeTransactionOf(calls, nonce) }
      : { typedData, nonce: String(nonce), deadline, walletType: 'deposit', signatureMode: 'signTypedData' }),
  };
}

/**
 * Accepts exactly two strings of digits, so signs, decimals and plain numbers are refused. As
 * bigints they stay exact at any size: "1000000" and "0" become 1000000n and 0n.
 */
function readAmounts(amounts: unknown): bigint[] {
  const isUnits = (text: unknown) => typeof text === 'string' && /^\d+$/.test(text);
  if (Array.isArray(amounts) && amounts.length === 2 && amounts.every(isUnits)) return amounts.map(BigInt);
  throw new Refusal(400, 'INVALID_REQUEST', 'amounts must be two texts of base units.');
}

async function needSigned(sandbox: Sandbox, person: Person, body: Json): Promise<Preparation> {
  // Text that is not a number becomes NaN, which equals no nonce, so it ends as not found.
  const nonce = Number(needText(body, 'nonce'));
  const own = preparations(sandbox).get(person.id) ?? [];
  const possible = own.filter((one) => one.nonce === nonce);
  // Those of several positions can have the same nonce. Only one of them will ever count.
  const isMeant = ({ terms }: Preparation) =>
    ['conditionId', 'tokenId', 'deadline'].every((name) => !(name in body) || body[name] === terms[name]);
  // The newest preparation that fits is taken. If none fits, the newest with this nonce stands in,
  // so the loop below can name the field that differs.
  const preparation = possible.findLast(isMeant) ?? possible.at(-1);
  if (!preparation) throw notFound('This preparation');
  const { terms, required, signed } = preparation;
  const named = Object.entries(terms).filter(([name]) => name in body);
  // Comparing as JSON matches arrays by content and treats a missing field like an undefined one.
  // A required value that is undefined must therefore be absent from the body.
  for (const [name, value] of [...named, ...Object.entries(required)]) {
    if (JSON.stringify(body[name]) !== JSON.stringify(value)) {
      throw new Refusal(400, 'INVALID_REQUEST', `${name} does not match the preparation.`);
    }
  }
  // The signature is checked against the hash kept at prepare, not against anything in this body.
  await needSignature(sandbox, person.id, signed, body.signature);
  return preparation;
}
