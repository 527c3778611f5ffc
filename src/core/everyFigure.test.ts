import { globSync, readFileSync } from 'node:fs';

/** Every function named "format…" that takes a single value, wherever it stands. */
const writers = globSync('src/**/*.ts', {
  exclude: (name) => /developer$|\.(test|fixture|web|d)\.ts$/.test(name),
})
  .filter((file) => /^export (const|function) format/m.test(readFileSync(file, 'utf8')))
  .flatMap((file) =>
    Object.entries(require(`../../${file}`) as Record<string, unknown>)
      .filter(([name, value]) => /^format[A-Z]/.test(name) && typeof value === 'function')
      .map(([name, value]) => [name, value as (figure: number) => unknown] as const),
  );

test('finds them', () => expect(writers.length).toBeGreaterThan(100));

/** What nobody wants to read of their money. */
const BROKEN = /NaN|Infinity|\$—/;
const SIGNED_NOTHING = /[-−]\$?0(\.0*)?(?!\.?\d)/;

/** Here a loss of less than half a cent is a loss all the same. */
const KEEPS_SIGN = [
  'formatSocialPercent',
  'formatPrintedSignedUsd',
  'formatSignedCurrency',
  'formatStrictlySignedPercent',
  'formatPrintedPercent',
  'formatPriceChange',
  'formatPercent',
  'formatComboReturn',
];

test.each([Number.NaN, Number.POSITIVE_INFINITY, -0.000001])(
  'no money, price or percentage is ever written of %p as it is',
  (value) => {
    const written = writers.flatMap(([name, format]) => {
      try {
        const text = format(value);
        if (typeof text !== 'string' || !/[$%¢]/.test(text)) return [];
        const isBroken = BROKEN.test(text) || (SIGNED_NOTHING.test(text) && !KEEPS_SIGN.includes(name));
        return isBroken ? `${name}: ${text}` : [];
      } catch {
        // It takes a record.
        return [];
      }
    });
    expect(written).toEqual([]);
  },
);
