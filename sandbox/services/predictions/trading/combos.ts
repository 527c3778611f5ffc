import { predictionsPaths } from '../../../../src/core/backendPaths.ts';
import {
  backend,
  bodyOf,
  createRepeats,
  type Json,
  needText,
  notFound,
  Refusal,
  stableId,
} from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { comboEligibility } from '../../../world/markets/unified.ts';
import { allEvents } from '../../../world/markets/world.ts';
import { addressesOf, debit, holdingOf, predictionCash } from '../../../world/money/holdings.ts';
import { decimalText } from '../../../world/money/pockets.ts';
import { isSignedBy, type TypedData } from '../../../world/money/signatures.ts';
import { steering } from '../../../world/money/steering.ts';
import { requireCaller } from '../../../world/people/people.ts';
import { type ComboLeg, holdCombo, jointChanceOf } from '../../../world/venue/heldCombos.ts';
import { orderToSign } from '../../../world/venue/venueSigning.ts';

/** A combo on its way: quoted on request, signed by the person, then carried out on chain. */
interface Execution {
  personId: string;
  executionId: string;
  legs: ComboLeg[];
  stake: bigint;
  payout: bigint;
  status: string;
  typedData: TypedData;
  expiresAt: number;
  createdAt: number;
  updatedAt: number;
}

const state = defineState(() => ({
  executions: new Map<string, Execution>(),
  requests: createRepeats<Execution>(),
}));

const SETTLING = ['signature_received', 'accepting_quote', 'matched', 'mined', 'confirmed'];

function advance(sandbox: Sandbox, execution: Execution): void {
  const { stageMs, stuckIn, endsIn } = steering(sandbox);
  const now = sandbox.now();
  if (execution.status === 'quote_ready' && now >= execution.expiresAt) execution.status = 'quote_expired';
  while (
    SETTLING.slice(0, -1).includes(execution.status) &&
    execution.status !== stuckIn &&
    now >= execution.updatedAt + stageMs
  ) {
    const next = SETTLING[SETTLING.indexOf(execution.status) + 1] ?? 'confirmed';
    execution.updatedAt += stageMs;
    execution.status = next === 'matched' && endsIn ? endsIn : next;
    const { personId, legs, stake, payout } = execution;
    if (execution.status === 'confirmed') {
      holdCombo(sandbox, personId, legs, { shares: payout, dollars: stake });
    }
    if (execution.status !== 'matched') continue;
    // The cash can be spent elsewhere by now.
    if (holdingOf(sandbox, personId, predictionCash()) < stake) execution.status = 'failed';
    else debit(sandbox, personId, predictionCash(), stake);
  }
}

/** Brings every purchase to where it stands by now. */
export function advanceCombos(sandbox: Sandbox): void {
  for (const execution of state(sandbox).executions.values()) advance(sandbox, execution);
}

/** Finds the outcome behind a combo position id. */
function findLeg(sandbox: Sandbox, positionId: string): ComboLeg | undefined {
  for (const event of allEvents(sandbox)) {
    for (const market of event.markets) {
      const eligibility = comboEligibility(sandbox, market);
      const outcome =
        eligibility.state === 'eligible' ? eligibility.comboPositionIds.indexOf(positionId) : -1;
      if (outcome === 0 || outcome === 1) return { market, outcome, positionId };
    }
  }
  return undefined;
}

const iso = (at: number) => new Date(at).toISOString();

const record = (execution: Execution): Json => ({
  executionId: execution.executionId,
  status: execution.status,
  legs: execution.legs.map(({ market, outcome }) => ({
    conditionId: market.conditionId,
    title: market.question,
    outcome: market.outcomes[outcome],
  })),
  stakeUsd: decimalText(execution.stake),
  payoutUsd: decimalText(execution.payout),
  ...(execution.status === 'quote_ready' && {
    quote: { typedData: execution.typedData, expiresAt: iso(execution.expiresAt) },
  }),
  ...(['failed', 'rejected', 'unavailable'].includes(execution.status) && {
    error: { message: 'Nobody took the other side of this combo.' },
  }),
  createdAt: iso(execution.createdAt),
  updatedAt: iso(execution.updatedAt),
});

export function combos(sandbox: Sandbox): void {
  const need = (personId: string, id: string | undefined): Execution => {
    const execution = state(sandbox).executions.get(id ?? '');
    if (execution?.personId !== personId) throw notFound('This combo');
    advance(sandbox, execution);
    return execution;
  };

  function quote(personId: string, body: Json): Execution {
    const positionIds = Array.isArray(body.legPositionIds) ? body.legPositionIds.map(String) : [];
    const legs = positionIds.map((id) => findLeg(sandbox, id)).filter((leg) => leg !== undefined);
    if (legs.length < 2 || legs.length !== positionIds.length) {
      throw new Refusal(422, 'COMBO_LEGS_INVALID', 'A combo needs at least two legs that can be combined.');
    }
    const stake = BigInt(needText((body.requestedSize ?? {}) as Json, 'valueE6'));
    const now = sandbox.now();
    const chance = Math.max(jointChanceOf(sandbox, legs), 0.001);
    const payout = BigInt(Math.floor((Number(stake) / chance) * 0.95));
    const executionId = stableId('combo', personId, body.idempotencyKey, now);
    const { venue } = addressesOf(sandbox, personId);
    const order = {
      salt: String(now),
      maker: venue,
      signer: venue,
      tokenId: BigInt(`0x${executionId.replaceAll('-', '')}`).toString(),
      makerAmount: stake.toString(),
      takerAmount: payout.toString(),
      side: 0,
      signatureType: 3,
      timestamp: String(now),
      metadata: `0x${'0'.repeat(64)}`,
      builder: `0x${'0'.repeat(64)}`,
    };
    const execution: Execution = {
      personId,
      executionId,
      legs,
      stake,
      payout,
      status: 'quote_ready',
      typedData: orderToSign(order, false).typedData,
      expiresAt: now + steering(sandbox).preparationMs,
      createdAt: now,
      updatedAt: now,
    };
    state(sandbox).executions.set(executionId, execution);
    return execution;
  }

  backend(sandbox, (routes) => {
    const path = `/v1${predictionsPaths.comboExecutions}`;
    routes.post(path, async (c) => {
      const { id } = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const key = c.req.header('x-idempotency-key');
      return c.json(record(state(sandbox).requests.once(id, key, body, () => quote(id, body)).made));
    });
    routes.get(`${path}/:id`, (c) => c.json(record(need(requireCaller(sandbox, c).id, c.req.param('id')))));
    routes.post(`${path}/:id/signature`, async (c) => {
      const person = requireCaller(sandbox, c);
      const execution = need(person.id, c.req.param('id'));
      const { signature } = await bodyOf(c);
      if (execution.status !== 'quote_ready') return c.json(record(execution));
      if (!(await isSignedBy(addressesOf(sandbox, person.id).evm, execution.typedData, signature))) {
        throw new Refusal(422, 'SIGNATURE_INVALID', 'The signature does not match the quote.');
      }
      execution.status = 'signature_received';
      execution.updatedAt = sandbox.now();
      return c.json(record(execution));
    });
    routes.post(`${path}/:id/cancel`, (c) => {
      const execution = need(requireCaller(sandbox, c).id, c.req.param('id'));
      const success = execution.status === 'quote_ready';
      if (success) execution.status = 'canceled';
      return c.json({ success });
    });

    routes.post(`/v1${predictionsPaths.comboLegs}`, async (c) => {
      const { legs } = await bodyOf(c);
      const checked = (Array.isArray(legs) ? (legs as Json[]) : []).map(({ conditionId, positionId }) => {
        const place = findLeg(sandbox, String(positionId));
        const state = place?.market.conditionId === conditionId ? 'eligible' : 'ineligible';
        return { conditionId, positionId, state, eventId: place?.market.event.id };
      });
      const clashes = checked.filter(
        (leg, index) => leg.eventId && checked.findIndex(({ eventId }) => eventId === leg.eventId) !== index,
      );
      return c.json({
        legs: checked.map(({ eventId, ...leg }) => leg),
        issues: clashes.map(({ conditionId }) => ({
          conditionIds: [conditionId],
          message: 'Two picks of the same event cannot be combined.',
        })),
        revision: 'combo-catalog-7',
        catalogStatus: 'fresh',
        status: clashes.length > 0 ? 'invalid' : 'valid',
        maxLegCount: 10,
      });
    });
  });
}
