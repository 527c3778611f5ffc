/*
 * Keeps each person's favourite tokens, newest first, in a map that belongs to the sandbox. Every
 * route first asks requireCaller who is calling and then reads or replaces that person's list
 * alone.
 */
import { backend, bodyOf, needText, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';

interface Favorite {
  tokenAddress: string;
  chain: string;
  createdAt: string;
}

const favoriteState = defineState(() => new Map<string, Favorite[]>());

export function favorites(sandbox: Sandbox): void {
  // May return the stored array itself, so the routes build new lists with filter and never change
  // this one. Someone without favourites gets an empty list.
  const of = (personId: string) => favoriteState(sandbox).get(personId) ?? [];
  backend(sandbox, (routes) => {
    routes.get('/favorites/check', (c) => {
      const { tokenAddress, chain } = c.req.query();
      const isFavorite = of(requireCaller(sandbox, c).id).some(
        (favorite) => favorite.tokenAddress === tokenAddress && favorite.chain === chain,
      );
      return c.json({ success: true, isFavorite });
    });
    routes.get('/favorites', (c) => {
      const chain = c.req.query('chain');
      const mine = of(requireCaller(sandbox, c).id);
      return c.json({
        success: true,
        favorites: mine.filter((favorite) => !chain || favorite.chain === chain),
      });
    });
    routes.post('/favorites', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const favorite = {
        tokenAddress: needText(body, 'tokenAddress'),
        chain: needText(body, 'chain'),
        createdAt: new Date(sandbox.now()).toISOString(),
      };
      // Coins of two chains can share an address.
      const others = of(person.id).filter(
        ({ tokenAddress, chain }) => tokenAddress !== favorite.tokenAddress || chain !== favorite.chain,
      );
      favoriteState(sandbox).set(person.id, [favorite, ...others]);
      return c.json({ success: true, favorite });
    });
    routes.delete('/favorites', (c) => {
      const person = requireCaller(sandbox, c);
      const address = c.req.query('tokenAddress');
      // Refused before anything is changed. An address that is not among the favourites still ends
      // in success.
      if (!address) throw new Refusal(400, 'INVALID_REQUEST', 'tokenAddress is required.');
      const left = of(person.id).filter(({ tokenAddress }) => tokenAddress !== address);
      favoriteState(sandbox).set(person.id, left);
      return c.json({ success: true });
    });
  });
}
