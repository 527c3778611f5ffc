/*
 * Serves the signed-in person's account over HTTP: profile reads and edits, self-exclusion, user
 * names and surprise bonuses. Each route first asks requireCaller who is calling, then hands the
 * work to the profile and bonus modules, which keep the state and throw the refusals. Nothing is
 * stored here apart from the restriction that self-exclusion writes onto the profile.
 */
import { backend, bodyOf, needText, notFound, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { isSaidOtherwise } from '../../world/forms.ts';
import { requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { walletsOf } from '../../world/people/wallets.ts';
import { bonuses, bonusLevers, claimBonus } from './bonuses.ts';
import { canTakeName, changeProfile, personByName } from './profileChanges.ts';

/** The signed-in person's own records: profile, user name, bonuses. */
export function users(sandbox: Sandbox): void {
  bonusLevers(sandbox);
  backend(sandbox, (routes) => {
    routes.get('/user', (c) =>
      c.json({ success: true, user: profileOf(sandbox, requireCaller(sandbox, c)) }),
    );
    routes.post('/user', async (c) => {
      const person = requireCaller(sandbox, c);
      return c.json({ success: true, updatedFields: changeProfile(sandbox, person, await bodyOf(c)) });
    });

    routes.post('/me/self-exclusion', (c) => {
      const profile = profileOf(sandbox, requireCaller(sandbox, c));
      // Replaces whatever restriction the profile had. It is set before the answer is built, so
      // the returned user already shows it.
      profile.tradingRestriction = { scope: 'polymarket', reason: 'self_exclusion' };
      return c.json({ success: true, user: profile });
    });

    routes.post('/check-username', async (c) => {
      const person = requireCaller(sandbox, c);
      const userName = needText(await bodyOf(c), 'userName');
      const isFree = canTakeName(sandbox, userName, person);
      // A name that cannot be taken is reported in one of two ways, a 409 refusal or a plain
      // success: false, and clients have to understand both.
      if (!isFree && isSaidOtherwise(userName, 'taken'))
        throw new Refusal(409, 'TAKEN', 'This name is taken.');
      return c.json({ success: isFree });
    });

    routes.post('/resolve-username', async (c) => {
      requireCaller(sandbox, c);
      const person = personByName(sandbox, needText(await bodyOf(c), 'username'));
      if (!person) throw notFound('This user name');
      // Gives empty text when the person has no wallet on that chain, as with somebody who only
      // has Solana. The address of the "ethereum" wallet is what goes out as bnbAddress.
      const addressOn = (chain: string) =>
        walletsOf(sandbox, person.id).find((wallet) => wallet.chain === chain)?.address ?? '';
      const addresses = { bnbAddress: addressOn('ethereum'), solAddress: addressOn('solana') };
      return c.json({ success: true, addresses });
    });

    routes.get('/surprise-bonuses', (c) => {
      const person = requireCaller(sandbox, c);
      return c.json({ success: true, bonuses: bonuses(sandbox, person) });
    });
    routes.post('/surprise-bonuses/:id/claim', async (c) => {
      const person = requireCaller(sandbox, c);
      const bonus = claimBonus(sandbox, person, c.req.param('id'), await bodyOf(c));
      return c.json({ success: true, bonus });
    });
  });
}
