/*
 * Draws the sandbox's pictures as SVG text when they are asked for, with colours and positions
 * derived from the name instead of stored files. Requests below /art/ first pass a middleware that
 * can make them fail or hang, as set by the levers, and then reach the route that draws either a
 * motif or a few letters. The other logo routes only translate their address into an /art/ one and
 * ask the app again, so they share both the drawing and the mishaps.
 */
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { hashText } from '../../world/noise.ts';

/**
 * The pictures of events, teams and leagues: simple drawings made on the spot, under the same address as the
 * artwork CDN. "/art/<motif>/<name>.svg" always draws the same picture.
 */

const MOTIFS: Record<string, string> = {
  politics: '<path d="M22 70h52M26 62V42m12 20V42m20 20V42m12 20V42M20 38h56L48 22Z"/>',
  elections: '<path d="M26 46h44v28H26zM38 46V24h20v22M42 32l4 4 8-8"/>',
  crypto:
    '<circle cx="48" cy="48" r="26"/><path d="M40 34v28M40 34h12a7 7 0 0 1 0 14H40h14a7 7 0 0 1 0 14H40M46 28v6m0 28v6"/>',
  finance: '<path d="M24 72V52m16 20V40m16 32V46m16 26V28M20 72h56"/>',
  economy: '<path d="M20 66l18-18 12 10 26-28M60 30h16v16"/>',
  tech: '<rect x="32" y="32" width="32" height="32" rx="6"/><path d="M40 32v-8m16 8v-8M40 72v-8m16 8v-8M32 40h-8m8 16h-8m48-16h-8m8 16h-8M44 44h8v8h-8z"/>',
  ai: '<path d="M48 22l6 18 18 8-18 8-6 18-6-18-18-8 18-8zM72 22v10m-5-5h10"/>',
  science: '<path d="M40 24h16M42 24v18L26 70h44L54 42V24M33 58h30"/>',
  world: '<circle cx="48" cy="48" r="26"/><path d="M22 48h52M48 22c14 14 14 38 0 52-14-14-14-38 0-52"/>',
  weather:
    '<circle cx="40" cy="38" r="11"/><path d="M40 18v4m-14 2l3 3m-11 11h4M34 66h30a10 10 0 0 0 0-20 15 15 0 0 0-29-1 11 11 0 0 0-1 21"/>',
  culture:
    '<path d="M24 34h48v34H24zM24 34l6-10h48l-6 10M38 24l-6 10m20-10l-6 10m20-10l-6 10M43 44l12 7-12 7z"/>',
  music: '<path d="M38 66V30l32-6v36"/><circle cx="31" cy="66" r="7"/><circle cx="63" cy="60" r="7"/>',
  mentions: '<path d="M22 28h52v34H48L34 74V62H22zM34 40h28M34 50h18"/>',
  sports:
    '<circle cx="48" cy="48" r="26"/><path d="M48 36l12 9-5 14H41l-5-14zM48 36V22m12 23l13-5M55 59l8 11M41 59l-8 11M36 45l-13-5"/>',
  basketball:
    '<circle cx="48" cy="48" r="26"/><path d="M22 48h52M48 22v52M30 29c10 10 10 28 0 38M66 29c-10 10-10 28 0 38"/>',
  tennis: '<circle cx="48" cy="48" r="26"/><path d="M30 29c10 10 10 28 0 38M66 29c-10 10-10 28 0 38"/>',
  esports:
    '<path d="M32 36h32c10 0 14 26 6 30-6 3-9-6-13-10H39c-4 4-7 13-13 10-8-4-4-30 6-30M36 42v10m-5-5h10"/><circle cx="60" cy="47" r="2"/>',
  space:
    '<path d="M48 20c12 10 14 26 8 42H40c-6-16-4-32 8-42M40 50l-10 12v8l12-6M56 50l10 12v8l-12-6"/><circle cx="48" cy="40" r="5"/>',
  health:
    '<path d="M48 72S22 56 22 38a13 13 0 0 1 26-3 13 13 0 0 1 26 3c0 18-26 34-26 34M32 48h9l4-9 6 17 4-8h9"/>',
};

/**
 * The ampersand has to be replaced first, or those of the other replacements would be escaped a
 * second time.
 */
const asMarkup = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');

/** Two shades of one colour that suits white lines. */
function shades(name: string): [string, string] {
  // The hash fixes the hue, so a name keeps its colours. The second hue lies 38 degrees further
  // and wraps round: 340 leads to 18.
  const hue = hashText(name) % 360;
  return [`hsl(${hue} 62% 46%)`, `hsl(${(hue + 38) % 360} 66% 30%)`];
}

const frame = ([from, to]: readonly [string, string], content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="192" height="192"><defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><rect width="96" height="96" fill="url(#g)"/>${content}</svg>`;

function drawMotif(motif: string, name: string): string {
  // An unknown motif gets the globe, so any address still yields a picture.
  const lines = MOTIFS[motif] ?? MOTIFS.world ?? '';
  return frame(
    shades(name),
    `<circle cx="${20 + (hashText(name) % 56)}" cy="12" r="34" fill="#fff" opacity=".09"/><g fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round" stroke-linejoin="round">${lines}</g>`,
  );
}

/** A shield, coin or portrait with a few letters on it. */
function drawLetters(shape: string, letters: string, color: string): string {
  // Four letters need the smaller type to fit inside the shape.
  const text = `<text x="48" y="57" font-family="sans-serif" font-weight="700" font-size="${letters.length > 3 ? 20 : 26}" fill="#fff" text-anchor="middle">${asMarkup(letters)}</text>`;
  const dark = `<g fill="${color}">`;
  const open = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="192" height="192">';
  if (shape === 'coin')
    return `${open}${dark}<circle cx="48" cy="48" r="48"/></g><circle cx="48" cy="48" r="39" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="3"/>${text}</svg>`;
  if (shape === 'team')
    return `${open}${dark}<path d="M48 4l38 10v34c0 24-18 38-38 46C28 86 10 72 10 48V14z"/></g>${text}</svg>`;
  // What remains is a portrait. Here the colour is not painted as given; it only helps to pick the
  // shades, so the same letters with another colour usually look different.
  return frame(shades(letters + color), text);
}

const PICTURE_MISHAPS = ['fails', 'silent'] as const;

/** Pictures that don't come: those whose address starts like this get an error, or no answer at all. */
const lostPictures = defineState(() => new Map<string, (typeof PICTURE_MISHAPS)[number]>());

function pictureLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/pictures',
    name: 'Lose pictures',
    about: 'Pictures get an error, or are waited for in vain. Browsers keep what they have seen for a day.',
    fields: {
      mishap: field.oneOf('Mishap', PICTURE_MISHAPS),
      path: field.optional(field.text('Address starts with', { example: '/art/' })),
    },
    run({ mishap, path = '/art/' }) {
      // The map is keyed by the start of the address, so a second mishap for the same start
      // replaces the first.
      lostPictures(sandbox).set(path, mishap);
      return { message: `Pictures below ${path} don't come.` };
    },
  });
  addLever(sandbox, {
    path: '/pictures',
    method: 'DELETE',
    name: 'Find the pictures again',
    about: 'Every picture is served as usual.',
    fields: {},
    run() {
      lostPictures(sandbox).clear();
      return { message: 'Every picture is there.' };
    },
  });
}

export function artwork(sandbox: Sandbox): void {
  pictureLevers(sandbox);
  // Must be registered before the drawing route, since Hono runs handlers in the order they were
  // added.
  sandbox.app.use('/art/*', async (c, next) => {
    // The first start that matches decides, in the order they were added, even if a later one is
    // longer and fits better.
    const mishap = [...lostPictures(sandbox)].find(([start]) => c.req.path.startsWith(start))?.[1];
    if (mishap === 'fails') return c.text('This picture is lost.', 500);
    // This promise never settles, so the request stays open and next() is not reached.
    if (mishap === 'silent') await new Promise(() => undefined);
    await next();
  });

  sandbox.app.get('/art/:motif/:file{.+\\.svg}', (c) => {
    const motif = c.req.param('motif');
    // Cuts off ".svg", which the route's pattern guarantees to be there.
    const name = c.req.param('file').slice(0, -4);
    const asked = c.req.query('color') ?? '';
    // The colour goes into the markup without escaping, so nothing but "#" and six hex digits is
    // accepted; anything else becomes the default grey.
    const color = /^#[0-9a-f]{6}$/i.test(asked) ? asked : '#475569';
    // These three shapes show at most four letters, taken after the first colon if there is one:
    // "BITCOIN" becomes "BITC". Every other motif uses the whole name, to choose its shades and
    // the place of the pale circle.
    const isLetters = ['coin', 'team', 'person'].includes(motif);
    // "xyz:GOLD" is the coin GOLD of another exchange.
    const letters = name.slice(name.indexOf(':') + 1).slice(0, 4);
    return c.body(isLetters ? drawLetters(motif, letters, color) : drawMotif(motif, name), 200, {
      'content-type': 'image/svg+xml',
      'cache-control': 'public, max-age=86400',
      'cross-origin-resource-policy': 'cross-origin',
    });
  });

  // The picture of a person's own wallet.
  sandbox.app.get('/perp-logos/1.png', () => sandbox.app.request('/art/crypto/wallet.svg'));

  // The logos of other wallet apps.
  sandbox.app.get('/assets/wallets/:file{[a-z]+\\.png}', (c) =>
    sandbox.app.request(`/art/coin/${c.req.param('file').slice(0, 2).toUpperCase()}.svg`),
  );

  // The pictures of outcomes, and those of the best-known coins.
  sandbox.app.get('/hyperliquid-app/outcomes/:kind/:file', (c) => {
    const { kind, file } = c.req.param();
    // The parameter arrives decoded, so the name is encoded again before it goes into a new
    // address.
    const name = encodeURIComponent(file.replace(/\.\w+$/, ''));
    // For tokens, "btc.png" leads to /art/coin/BTC.svg. Other kinds have no motif of their own and
    // get the globe: kind "sides" with "12.png" leads to /art/world/sides-12.svg, where the kind
    // in the name lets equal file names differ in colour.
    return sandbox.app.request(
      kind === 'tokens' ? `/art/coin/${name.toUpperCase()}.svg` : `/art/world/${kind}-${name}.svg`,
    );
  });

  // The coin pictures of the exchange's web app.
  sandbox.app.get('/hyperliquid-app/coins/:file{.+\\.svg}', (c) =>
    sandbox.app.request(`/art/coin/${encodeURIComponent(c.req.param('file').replace('_spot', ''))}`),
  );
}
