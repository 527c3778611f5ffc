import { backend, bodyOf, digest, needText, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';

/** Accounts that people hold elsewhere, linked over the other service's own page. */

type Provider = 'discord' | 'x';

/** Links that were begun, by state word. */
const links = defineState(
  () => new Map<string, { personId: string; provider: Provider; appRedirectUri: string }>(),
);

const codeFor = (state: string) => digest('oauth code', state).slice(0, 24);

export function accountLinks(sandbox: Sandbox): void {
  // The other service's page: it agrees at once and sends the browser back into the app.
  sandbox.app.get('/oauth/authorize/:provider', (c) => {
    const state = c.req.query('state') ?? '';
    const begun = links(sandbox).get(state);
    if (!begun) return c.text('This link has expired.', 404);
    const back = new URL(begun.appRedirectUri);
    back.searchParams.set('code', codeFor(state));
    back.searchParams.set('state', state);
    return c.redirect(back.toString());
  });

  backend(sandbox, (routes) => {
    for (const provider of ['discord', 'x'] as const) {
      routes.post(`/social/${provider}/link`, async (c) => {
        const person = requireCaller(sandbox, c);
        const body = await bodyOf(c);
        needText(body, 'redirectUri');
        const state = digest('oauth state', provider, person.id, sandbox.now(), links(sandbox).size);
        const appRedirectUri = needText(body, 'appRedirectUri');
        links(sandbox).set(state, { personId: person.id, provider, appRedirectUri });
        return c.json({
          url: `${new URL(c.req.url).origin}/oauth/authorize/${provider}?state=${state}`,
          state,
        });
      });
      routes.post(`/social/${provider}/complete`, async (c) => {
        const person = requireCaller(sandbox, c);
        const body = await bodyOf(c);
        const state = needText(body, 'state');
        const begun = links(sandbox).get(state);
        const isGood =
          begun?.personId === person.id && begun.provider === provider && body.code === codeFor(state);
        if (!isGood)
          throw new Refusal(400, 'LINK_REFUSED', 'This account could not be linked. Please try again.');
        links(sandbox).delete(state);
        const name = person.email.split('@')[0] ?? 'friend';
        const account =
          provider === 'discord' ? { globalName: name, username: name } : { name, username: name };
        profileOf(sandbox, person)[provider] = account;
        return c.json({ success: true, [provider]: account });
      });
    }
    routes.post('/telegram/link/generate', (c) => {
      const person = requireCaller(sandbox, c);
      const word = digest('telegram', person.id, sandbox.now()).slice(0, 16);
      return c.json({ success: true, deepLink: `https://t.me/nuvra_bot?start=${word}` });
    });
  });
}
