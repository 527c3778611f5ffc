/*
 * Plays both sides of linking an outside account: the backend routes that begin and finish it, and
 * the outside page or bot in between. For Discord and X, the link route stores a begun link under
 * a new state word, the authorize page redirects to the app with a code derived from that word,
 * and the complete route checks both before it writes the profile. Telegram has no completing
 * call: the bot page's form post writes the profile itself.
 */
import { backend, bodyOf, digest, needText, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { recordDeed } from '../../world/season/missions.ts';

/** Accounts that people hold elsewhere, linked over the other service's own page. */

type Provider = 'discord' | 'x';

/** Links that were begun, by state word. */
const links = defineState(
  () => new Map<string, { personId: string; provider: Provider; appRedirectUri: string }>(),
);

/** What the person does on the other service's page, or what goes wrong there. */
const linkEndings = ['agrees', 'declines', 'wrong-state', 'nested'] as const;
type LinkEnding = (typeof linkEndings)[number];

/**
 * Read when the authorize page opens, so a change also reaches links already begun.
 */
export const linkSteering = defineState(() => ({ ending: 'agrees' as LinkEnding }));

/** Conversations with the Telegram bot that nobody has finished, by their word. */
const telegramLinks = defineState(() => new Map<string, Person>());

/**
 * The code is stored nowhere: the authorize page and the complete route each derive it from the
 * state, so both must go through here.
 */
const codeFor = (state: string) => digest('oauth code', state).slice(0, 24);

const nameOf = (person: Person) => person.email.split('@')[0] ?? 'friend';

export function accountLinks(sandbox: Sandbox): void {
  // The other service's page: it answers at once and sends the browser back into the app.
  sandbox.app.get('/oauth/authorize/:provider', (c) => {
    const state = c.req.query('state') ?? '';
    // The link stays in the map here, so the page can be opened again until the complete route
    // uses it up.
    const begun = links(sandbox).get(state);
    if (!begun) return c.text('This link has expired.', 404);
    const back = new URL(begun.appRedirectUri);
    // 'wrong-state' sends a good code with a state that no begun link has, so completing is
    // refused. 'nested' packs both into one parameter, state=code%3D…%26state%3D…, which the app
    // must unpack first.
    const answers: Record<LinkEnding, Record<string, string>> = {
      agrees: { code: codeFor(state), state },
      declines: { error: 'access_denied', state },
      'wrong-state': { code: codeFor(state), state: digest('somebody else', state) },
      nested: { state: new URLSearchParams({ code: codeFor(state), state }).toString() },
    };
    const answer = answers[linkSteering(sandbox).ending];
    // Setting parameters keeps any others that the app's address already carries.
    for (const [name, value] of Object.entries(answer)) back.searchParams.set(name, value);
    return c.redirect(back.toString());
  });
  // Telegram's bot: the person tells it to go on.
  sandbox.app.get('/telegram/:word', (c) =>
    c.html(`<!doctype html><meta name="viewport" content="width=device-width"><title>Nuvra bot</title>
<body style="font: 18px system-ui; padding: 24px"><p>Link this Telegram account with Nuvra?</p>
<form method="post"><button style="font: inherit; padding: 12px 24px">Start</button></form>`),
  );
  sandbox.app.post('/telegram/:word', (c) => {
    const word = c.req.param('word');
    const person = telegramLinks(sandbox).get(word);
    if (!person) return c.text('This link has expired.', 404);
    // A word works once: pressing Start again gets the 404 above.
    telegramLinks(sandbox).delete(word);
    profileOf(sandbox, person).telegram = { username: nameOf(person) };
    return c.text('Linked. Go back to Nuvra.');
  });
  addLever(sandbox, {
    path: '/account-links',
    name: 'Steer account links',
    about: 'What happens on the page of X or Discord when somebody links their account.',
    fields: { ending: field.oneOf('Ending', linkEndings) },
    run({ ending }) {
      linkSteering(sandbox).ending = ending;
      return { message: `The next links: ${ending}.` };
    },
  });

  backend(sandbox, (routes) => {
    for (const provider of ['discord', 'x'] as const) {
      routes.post(`/social/${provider}/link`, async (c) => {
        const person = requireCaller(sandbox, c);
        const body = await bodyOf(c);
        needText(body, 'redirectUri');
        // The map's size tells apart two links begun in a row at the same clock reading, as it
        // goes from 0 to 1.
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
        // An unknown state leaves `begun` undefined, so the first comparison already fails.
        const isGood =
          begun?.personId === person.id && begun.provider === provider && body.code === codeFor(state);
        if (!isGood)
          throw new Refusal(400, 'LINK_REFUSED', 'This account could not be linked. Please try again.');
        // Reached only on success: a refused attempt leaves the link open for another try, while a
        // finished one cannot be repeated.
        links(sandbox).delete(state);
        const name = nameOf(person);
        const account =
          provider === 'discord'
            ? { globalName: name, username: name }
            : { id: digest('x account', person.id).slice(0, 18), name, username: name };
        profileOf(sandbox, person)[provider] = account;
        if (provider === 'x') recordDeed(sandbox, person.id, 'x_link');
        return c.json({ success: true, [provider]: account });
      });
    }
    routes.post('/telegram/link/generate', (c) => {
      const person = requireCaller(sandbox, c);
      // Asking twice at the same clock reading gives the same word; a later one leaves earlier
      // words working.
      const word = digest('telegram', person.id, sandbox.now()).slice(0, 16);
      telegramLinks(sandbox).set(word, person);
      return c.json({ success: true, deepLink: `${new URL(c.req.url).origin}/telegram/${word}` });
    });
  });
}
