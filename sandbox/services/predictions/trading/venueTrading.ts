/*
 * Redeems a position in two requests. Prepare makes a batch for a token the caller still holds,
 * and execute redeems the token named in the signed batch, not one from its own body.
 */
import { backend, bodyOf, needText, notFound } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { requireCaller } from '../../../world/people/people.ts';
import { positionsOf, redeem } from '../../../world/venue/venueAccount.ts';
import { prepareBatch, signedBatch } from './walletBatches.ts';

/** Redeeming on the venue with the backend's help. */

const PATH = '/v1/predictions';

export function venueTrading(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post(`${PATH}/redeem/prepare`, async (c) => {
      const person = requireCaller(sandbox, c);
      const tokenId = needText(await bodyOf(c), 'tokenId');
      // A position without shares left does not count, so it is answered like an unknown one.
      const position = positionsOf(sandbox, person.id).find(
        (one) => one.tokenId === tokenId && one.shares > 0,
      );
      if (!position) throw notFound('This position');
      return c.json(prepareBatch(sandbox, person, `redeem ${tokenId}`, tokenId));
    });
    routes.post(`${PATH}/redeem/execute`, async (c) => {
      const person = requireCaller(sandbox, c);
      const batch = await signedBatch(sandbox, person, await bodyOf(c));
      // A batch can exist without a token; such a one is no redemption.
      if (!batch.tokenId) throw notFound('This redemption');
      return c.json({ success: true, hash: redeem(sandbox, person.id, batch.tokenId).hash });
    });
  });
}
