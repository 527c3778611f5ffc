import type { Hex } from 'viem';
import { backend, bodyOf, needText, Refusal } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { findToken } from '../../../world/markets/world.ts';
import { type Person, personByEmail, requireCaller } from '../../../world/people/people.ts';
import {
  holdSafePosition,
  noteMove,
  receiveMoved,
  safePositionsOf,
  transferCall,
} from '../../../world/venue/oldSafes.ts';
import { executeSigned, ownWalletOf, prepareCalls } from '../../../world/venue/ownWallets.ts';
import { depositWalletOf, safeOf } from '../../../world/venue/venueSetup.ts';
import { positionRecord } from './positions.ts';

const PATH = '/v1/predictions/polymarket/legacy-safe/positions';

/** Positions that a person left in their old Safe, and the transfers that bring them into the deposit wallet. */
export function legacySafe(sandbox: Sandbox): void {
  sandbox.onTick(200, () => receiveMoved(sandbox));

  function transferOf(person: Person, tokenId: string) {
    const safe = needSafe(sandbox, person.id);
    const wallet = ownWalletOf(sandbox, person, { proxyAddress: safe });
    const target = depositWalletOf(sandbox, person.id) as Hex;
    return { safe, wallet, calls: [transferCall(sandbox, wallet, target, tokenId)] };
  }

  backend(sandbox, (routes) => {
    routes.get(PATH, (c) => {
      const safe = safeOf(sandbox, requireCaller(sandbox, c).id);
      const { origin } = new URL(c.req.url);
      const positions = (safe ? safePositionsOf(sandbox, safe) : []).flatMap(({ tokenId, shares, price }) => {
        const place = findToken(sandbox, tokenId);
        if (!place) return [];
        const record = positionRecord(sandbox, { tokenId, place, shares, cost: shares * price }, origin);
        return [{ ...record, transferable: true }];
      });
      return c.json({ positions });
    });
    routes.post(`${PATH}/transfer/typed-data`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { wallet, calls } = transferOf(person, needText(await bodyOf(c), 'tokenId'));
      return c.json(prepareCalls(sandbox, wallet, calls));
    });
    routes.post(`${PATH}/transfer/execute`, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const tokenId = needText(body, 'tokenId');
      const { safe, wallet, calls } = transferOf(person, tokenId);
      const { hash } = executeSigned(sandbox, wallet, calls, body);
      noteMove(sandbox, { personId: person.id, safe, tokenId, hash });
      return c.json({ hash });
    });
  });

  const email = field.email('Person');
  addLever(sandbox, {
    path: '/setup/old-safe/stuck-position',
    name: 'Hold a position in an old Safe',
    about: 'The last position in this person’s Safe will not move any more.',
    fields: { email },
    run({ email: of }) {
      holdSafePosition(sandbox, needSafe(sandbox, personByEmail(sandbox, of).person.id), true);
      return { message: `The last position in the Safe of ${of} stays there.` };
    },
  });
  addLever(sandbox, {
    path: '/setup/old-safe/stuck-position',
    method: 'DELETE',
    name: 'Release the position in an old Safe',
    about: 'It can be moved again.',
    fields: { email },
    run({ email: of }) {
      holdSafePosition(sandbox, needSafe(sandbox, personByEmail(sandbox, of).person.id), false);
      return { message: `Every position in the Safe of ${of} can be moved.` };
    },
  });
}

function needSafe(sandbox: Sandbox, personId: string): string {
  const safe = safeOf(sandbox, personId);
  if (!safe) throw new Refusal(404, 'NOT_FOUND', 'There is no old Safe.');
  return safe;
}
