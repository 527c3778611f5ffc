/*
 * Serves what surrounds the markets in the app: token categories, banners, the token of the day,
 * news, node addresses and a few placeholder pages. Most answers are worked out on request from
 * the token catalogue and the sandbox clock, so prices and dates move with that clock. Two lists
 * are state: feedback grows through its route, and announcements through a lever whose newest
 * entry the news route hands out.
 */
import { backend, bodyOf, notFound, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { isOwnNodeBehind, OTHER_NODES, rpcEndpoints } from '../../world/chains/rpcEndpoints.ts';
import { firstSteps } from '../../world/people/firstSteps.ts';
import { requireCaller } from '../../world/people/people.ts';
import { dayChange, LISTED_TOKENS, tokenPrice } from '../../world/tokens/catalogue.ts';

/** What people wrote to us, newest last. */
export const feedback = defineState(() => [] as { personId: string; record: Record<string, unknown> }[]);

const DAY = 86_400_000;

const tokensOf = (category: string) =>
  LISTED_TOKENS.filter(({ categories }) => categories.includes(category));

/**
 * The categories are gathered from the tokens themselves, so each has at least one token. An id
 * such as "layer-one" is shown as "Layer one".
 */
function categories() {
  const ids = [...new Set(LISTED_TOKENS.flatMap((token) => token.categories))];
  return ids.map((id) => ({
    id,
    name: id.replace('-', ' ').replace(/^\w/, (letter) => letter.toUpperCase()),
    tokenCount: tokensOf(id).length,
  }));
}

/** What the app tells everybody once. Without any, newcomers to the sandbox read of combos. */
export const announcements = defineState(() => [] as Announcement[]);

interface Announcement {
  id: string;
  title: string;
  subtitle?: string;
  highlights: { title: string; description: string }[];
  ctaLabel?: string;
  ctaUrl?: string;
}

/**
 * Shown only while nothing has been announced and the first steps are due.
 */
const COMBOS: Announcement = {
  id: 'combos-2026',
  title: 'Combos are here',
  subtitle: 'Several picks, one price',
  highlights: [
    { title: 'Pick from any market', description: 'Sports, politics and crypto go together.' },
    { title: 'See the payout first', description: 'You review the price before you buy.' },
    { title: 'Sell before the end', description: 'Most combos can be sold while they run.' },
  ],
  ctaLabel: 'Find a first pick',
  ctaUrl: 'prediction',
};

/** What the app shows around its markets: categories, banners, the spotlighted token, server settings. */
export function appContent(sandbox: Sandbox): void {
  sandbox.app.get('/support', (c) =>
    c.text('The support chat would open here. The sandbox has nobody to ask.'),
  );
  for (const page of ['terms', 'privacy']) {
    sandbox.app.get(`/${page}`, (c) => c.text(`Nuvra’s ${page} would stand here.`));
  }
  sandbox.app.get('/community/:network', (c) =>
    c.text(`This leads on to Nuvra’s page on ${c.req.param('network')}.`),
  );
  addLever(sandbox, {
    path: '/whats-new',
    name: 'Announce something',
    about: 'Every device shows it once, on the portfolio, to whoever has their first steps behind them.',
    fields: {
      title: field.text('Title', { example: 'Combos are here' }),
      text: field.optional(field.text('Text', { example: 'Sports, politics and crypto go together.' })),
      link: field.optional(field.text('Where its button leads', { example: '/sports' })),
    },
    run({ title, text: description = '', link: ctaUrl }) {
      // Numbered by position: the first announcement becomes "announcement-1", the next
      // "announcement-2".
      const id = `announcement-${announcements(sandbox).length + 1}`;
      const highlights = description ? [{ title, description }] : [];
      announcements(sandbox).push({ id, title, highlights, ctaUrl });
      return { message: `Announced: ${title}` };
    },
  });
  // Price and day change are computed for the moment of the request and laid over a copy, so the
  // catalogue entry stays as it is.
  const withPrice = (token: (typeof LISTED_TOKENS)[number]) => ({
    ...token,
    priceUsd: tokenPrice(token, sandbox.now()),
    priceChange24hPercent: dayChange(token, sandbox.now()),
  });
  const createdDaysAgo = (days: number) => new Date(sandbox.now() - days * DAY).toISOString();

  backend(sandbox, (routes) => {
    routes.get('/categories', (c) => c.json({ success: true, categories: categories() }));
    routes.get('/categories/analytics', (c) => {
      const analytics = categories().map((category) => {
        const changes = tokensOf(category.id).map((token) => dayChange(token, sandbox.now()));
        // A plain mean in which every token weighs the same: changes of 1.5, -0.25 and 2 give
        // 1.08. The division is sound because a category without tokens cannot occur in this list.
        const average = changes.reduce((sum, change) => sum + change, 0) / changes.length;
        return { ...category, priceChange24hPercent: Number(average.toFixed(2)) };
      });
      return c.json({ success: true, categories: analytics });
    });
    routes.get('/category/:id/tokens', (c) => {
      const tokens = tokensOf(c.req.param('id'));
      // An unknown category and one without tokens look the same here, so both answer as not
      // found.
      if (tokens.length === 0) throw notFound('This category');
      return c.json({ success: true, tokens: tokens.map(withPrice) });
    });

    routes.post('/submitFeedback', async (c) => {
      const { id } = requireCaller(sandbox, c);
      const record = await bodyOf(c);
      // An empty record is refused before anything is stored.
      if (Object.keys(record).length === 0)
        throw new Refusal(400, 'INVALID_REQUEST', 'There is nothing in it.');
      feedback(sandbox).push({ personId: id, record });
      return c.json({ success: true });
    });

    routes.get('/config/rpc-endpoints', (c) => {
      const reachable = Object.entries(rpcEndpoints(sandbox)).map(([chain, addresses = []]) => {
        // The extra query text is added only when the chain's own node is behind, and only to
        // addresses on this server that have no query yet; two question marks would break the
        // address.
        const others = isOwnNodeBehind(sandbox, chain) ? OTHER_NODES : '';
        // As the caller reaches us: a phone knows this machine by another name.
        const toUrl = (address: string) =>
          new URL(address.includes('?') ? address : address + others, c.req.url).href;
        // Addresses that start with "/" are completed with the host of the current request. Full
        // addresses go out unchanged.
        return [chain, addresses.map((address) => (address.startsWith('/') ? toUrl(address) : address))];
      });
      return c.json({ success: true, data: Object.fromEntries(reachable) });
    });

    routes.get('/whats-new', (c) => {
      if (!c.req.query('platform') || !c.req.query('appVersion'))
        throw new Refusal(400, 'INVALID_REQUEST', 'News are for a platform and a version.');
      // The last announcement wins over the built-in one. When there is neither, data is undefined
      // and JSON leaves the key out.
      const newest = announcements(sandbox).at(-1) ?? (firstSteps(sandbox).areDue ? COMBOS : undefined);
      return c.json({ success: true, data: newest });
    });

    // All banners go out, the inactive one included, and not in order of priority. Choosing and
    // sorting is left to the app.
    routes.get('/banners', (c) =>
      c.json({
        success: true,
        banners: [
          {
            id: 'first-prediction',
            title: 'Make your first prediction',
            subtitle: 'Pick a side and see what the market thinks',
            isActive: true,
            priority: 5,
            createdAt: createdDaysAgo(2),
          },
          {
            id: 'combos',
            title: 'Combine your predictions',
            subtitle: 'Several outcomes, one price',
            isActive: true,
            priority: 1,
            createdAt: createdDaysAgo(9),
          },
          {
            id: 'last-season',
            title: 'The season is over',
            subtitle: 'See who won',
            isActive: false,
            priority: 9,
            createdAt: createdDaysAgo(40),
          },
        ],
      }),
    );
    routes.get('/spotlight', (c) => {
      // Another token each day.
      const candidates = LISTED_TOKENS.filter((token) => !token.categories.includes('stablecoin'));
      // Counts whole days since 1970, so the token changes at midnight UTC. On day 20,000 with 7
      // candidates the remainder is 1, which picks the second. Without candidates the index is
      // NaN, no token is found, and the answer carries none.
      const token = candidates[Math.floor(sandbox.now() / DAY) % candidates.length];
      return c.json(token ? { success: true, token: withPrice(token) } : { success: true });
    });
  });
}
