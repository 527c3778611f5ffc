import type { Context } from 'hono';
import { predictionsPaths } from '../../../../src/core/backendPaths.ts';
import { backend, bodyOf, idOf, type Json } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { findMarket } from '../../../world/markets/world.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { allPeople, personByEmail, requireCaller } from '../../../world/people/people.ts';
import {
  acceptComboSignature,
  type ComboTrader,
  cancelCombo,
  comboExecutionRecord,
  forgetCombos,
  needCombo,
  REFUSAL_CODES,
  readCombo,
  refuseComboQuotes,
  requestCombo,
} from '../../../world/venue/comboExecutions.ts';
import {
  findComboLeg,
  isRemovedLeg,
  issuesOf,
  MOST_LEGS,
  removeComboLeg,
} from '../../../world/venue/comboLegs.ts';
import { needSignature } from '../../../world/venue/venueSigning.ts';

/** Combos of the account that the app manages: quoted on request, signed, carried out. */
export function combos(sandbox: Sandbox): void {
  const traderOf = (c: Context): ComboTrader => {
    const person = requireCaller(sandbox, c);
    return { person, holder: person.id, signer: addressesOf(sandbox, person.id).evm, signatureType: 3 };
  };
  const named = (c: Context) => needCombo(sandbox, requireCaller(sandbox, c).id, idOf(c));

  backend(sandbox, (routes) => {
    const path = `/v1${predictionsPaths.comboExecutions}`;
    routes.post(path, async (c) => {
      const key = c.req.header('x-idempotency-key');
      return c.json(comboExecutionRecord(requestCombo(sandbox, traderOf(c), await bodyOf(c), key)));
    });
    routes.get(`${path}/:id`, (c) =>
      c.json(comboExecutionRecord(readCombo(sandbox, requireCaller(sandbox, c).id, idOf(c)))),
    );
    routes.post(`${path}/:id/signature`, async (c) => {
      const execution = named(c);
      const { signature } = await bodyOf(c);
      await needSignature(sandbox, execution.trader.person.id, execution.typedData, signature);
      acceptComboSignature(sandbox, execution);
      return c.json(comboExecutionRecord(execution));
    });
    routes.post(`${path}/:id/cancel`, (c) => c.json(cancelCombo(named(c))));

    routes.post(`/v1${predictionsPaths.comboLegs}`, async (c) => {
      const body = await bodyOf(c);
      const asked = (Array.isArray(body.legs) ? (body.legs as Json[]) : []).map((leg) => ({
        ...leg,
        place: findComboLeg(sandbox, String(leg.positionId)),
      }));
      const places = asked.flatMap(({ place }) => place ?? []);
      // One pick is on its way to being a combo.
      const issues = issuesOf(sandbox, places).filter(({ code }) => code !== 'MIN_LEGS');
      const legs = asked.map(({ place, ...leg }: Json & { place?: ReturnType<typeof findComboLeg> }) => {
        const isKnown = place?.market.conditionId === leg.conditionId;
        const state =
          !isKnown || !place ? 'ineligible' : isRemovedLeg(sandbox, place) ? 'removed' : 'eligible';
        return { conditionId: leg.conditionId, positionId: leg.positionId, state };
      });
      const isValid = issues.length === 0 && legs.every(({ state }) => state === 'eligible');
      return c.json({
        legs,
        issues,
        revision: 'combo-catalog-7',
        catalogStatus: 'fresh',
        status: isValid ? 'valid' : 'invalid',
        maxLegCount: MOST_LEGS,
      });
    });
  });

  comboLevers(sandbox);
}

function comboLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/combos/removed-legs',
    name: 'Take a market out of combos',
    about: 'Combos with a pick of this market are no longer quoted.',
    fields: { market: field.text('Market', { example: '0x…' }) },
    run({ market }) {
      const found = findMarket(sandbox, market);
      if (found) removeComboLeg(sandbox, found.conditionId);
      return { message: found ? `“${found.question}” has left combos.` : 'There is no such market.' };
    },
  });
  addLever(sandbox, {
    path: '/combos/refusals',
    name: 'Refuse combos',
    about: 'Answers every request for a combo quote with this code.',
    fields: { code: field.oneOf('Code', Object.keys(REFUSAL_CODES) as (keyof typeof REFUSAL_CODES)[]) },
    run({ code }) {
      refuseComboQuotes(sandbox, code);
      return { message: `Combos are refused with ${code}.` };
    },
  });
  addLever(sandbox, {
    path: '/combos/refusals',
    method: 'DELETE',
    name: 'Quote combos again',
    about: 'Ends the refusal.',
    fields: {},
    run() {
      refuseComboQuotes(sandbox, null);
      return { message: 'Combos are quoted again.' };
    },
  });
  addLever(sandbox, {
    path: '/combos/forget',
    name: 'Forget combos on their way',
    about: "The backend no longer knows this person's pending combos.",
    fields: {
      email: field.email('Person', { suggestions: () => allPeople(sandbox).map((one) => one.email) }),
    },
    run({ email }) {
      const count = forgetCombos(sandbox, personByEmail(sandbox, email).person.id);
      return { message: `${count} forgotten.` };
    },
  });
}
