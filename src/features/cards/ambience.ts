/** The quiet wash of colour behind a market card, by what the market is about. */

type Rgb = readonly [red: number, green: number, blue: number];

type AmbientTone =
  'politics' | 'finance' | 'crypto' | 'sports' | 'world' | 'technology' | 'culture' | 'weather' | 'general';

const colors: Record<AmbientTone, readonly [primary: Rgb, secondary: Rgb]> = {
  politics: [
    [112, 151, 246],
    [178, 155, 242],
  ],
  finance: [
    [239, 190, 94],
    [246, 226, 187],
  ],
  crypto: [
    [91, 211, 184],
    [91, 199, 226],
  ],
  sports: [
    [91, 141, 239],
    [153, 137, 232],
  ],
  world: [
    [163, 151, 221],
    [157, 169, 188],
  ],
  technology: [
    [145, 137, 226],
    [91, 195, 220],
  ],
  culture: [
    [226, 151, 191],
    [237, 183, 153],
  ],
  weather: [
    [112, 194, 232],
    [157, 190, 235],
  ],
  general: [
    [157, 169, 188],
    [174, 157, 218],
  ],
};

const words = (text: string) => new RegExp(`\\b(${text})\\b`, 'i');

/** The first tone with one of its words in the text is taken. */
const toneWords: readonly (readonly [AmbientTone, RegExp])[] = [
  [
    'politics',
    words(
      'politics?|elections?|government|geopolitic|policy|macro|economy|economic|inflation|interest rates?|jobs|housing',
    ),
  ],
  ['finance', words('finance|financial|stocks?|equities|companies|commodities|bonds?|markets?|trading')],
  ['crypto', words('crypto|bitcoin|ethereum|blockchain|defi|web3|altcoins?|tokens?')],
  ['sports', words('sports?|esports?|games?|leagues?|athletes?')],
  ['world', words('news|world|global|international|current events?')],
  ['technology', words('technology|tech|ai|artificial intelligence|science|space')],
  ['culture', words('culture|entertainment|media|music|movies?|television|celebrities')],
  ['weather', words('weather|climate|temperature|rain|snow')],
];

const rgba = (color: Rgb, alpha: number) => `rgba(${[...color, alpha].join(', ')})`;

const gradients = new Map(
  Object.entries(colors).map(([tone, [primary, secondary]]) => [
    tone,
    [
      `radial-gradient(ellipse at top right, ${rgba(primary, 0.09)} 0%, ${rgba(primary, 0.035)} 34%, transparent 68%)`,
      `radial-gradient(ellipse at right, ${rgba(secondary, 0.06)} 0%, ${rgba(secondary, 0.02)} 38%, transparent 72%)`,
    ].join(', '),
  ]),
);

export function getMarketCardAmbientGradient(text: string): { tone: AmbientTone; backgroundImage: string } {
  const tone = toneWords.find(([, pattern]) => pattern.test(text))?.[0] ?? 'general';
  return { tone, backgroundImage: gradients.get(tone) ?? '' };
}

export const MULTI_OUTCOME_ACCENTS = ['#6CABDD', '#F5C542', '#B48CFF'] as const;

/** The colour of a row among several; one that an outcome brings along wins. */
export function getMultiOutcomeAccent(index: number, color?: string): string {
  return color?.trim() || (MULTI_OUTCOME_ACCENTS[index % 3] ?? MULTI_OUTCOME_ACCENTS[0]);
}
