// What the web page loads before its first card, and whether that is allowed. The source maps of a build tell which
// files went into the page's own scripts; all else is fetched by an `import()`.
import { readFileSync, statSync } from 'node:fs';
import { join, posix } from 'node:path';
import { findFiles } from './findFiles.mjs';

const MOST_BYTES = 3_900_000;

/** Libraries that are loaded where they are used. */
const LATE_LIBRARIES = [
  ['a chain library', /node_modules\/(viem|ox|abitype|@solana\/[^/]+|@nktkas\/[^/]+)\//],
  ['a word list', /node_modules\/(.*\/wordlists\/|@scure\/bip39\/)/],
  ['Skia', /node_modules\/(canvaskit-wasm|@shopify\/react-native-skia)\//],
];

/** The routes of the first screen, and those that make their content late themselves. */
const EAGER_ROUTES = [
  'src/app/index.tsx',
  'src/app/(tabs)/prediction/index.tsx',
  'src/app/(tabs)/sports/index.tsx',
  'src/app/(tabs)/up-or-down/index.tsx',
];

/** The page's own scripts: their bytes, and the files in them with the bytes of each. */
export function readStart(build) {
  const page = readFileSync(join(build, 'index.html'), 'utf8');
  const start = { bytes: 0, files: new Map() };
  for (const [, address] of page.matchAll(/<script[^>]* src="([^"]+)"/g)) {
    const script = join(build, address);
    start.bytes += statSync(script).size;
    const lines = readFileSync(script, 'utf8').split('\n');
    const { sections } = JSON.parse(readFileSync(`${script}.map`, 'utf8'));
    sections.forEach(({ offset, map }, index) => {
      const [source] = map.sources;
      const code = lines.slice(offset.line, sections[index + 1]?.offset.line).join('\n');
      if (source) start.files.set(source.replace(/^\//, ''), Buffer.byteLength(code));
    });
  }
  // A check that reads nothing would pass for ever.
  if (!start.files.has('src/app/_layout.tsx')) throw new Error(`The source maps in ${build} can't be read.`);
  return start;
}

/** The app's own code, by file. */
export function readSources() {
  const files = findFiles('src/**/*.{ts,tsx}').filter((file) => !/\.(test|test-d|fixture)\.tsx?$/.test(file));
  return new Map(files.map((file) => [file, readFileSync(file, 'utf8')]));
}

const withoutEnding = (file) => file.replace(/(\.web)?\.tsx?$/, '').replace(/\/index$/, '');

function resolve(from, target) {
  if (target.startsWith('@/')) return `src/${target.slice(2)}`;
  return target.startsWith('.') ? posix.join(posix.dirname(from), target) : target;
}

/** The files of the start that import a file or a package outright. */
function importersOf(isTarget, start, sources) {
  const imports = /^(?:import|export) (?!type )(?:[^;]*? from )?'([^']+)';/gm;
  return [...start.files.keys()].filter((file) =>
    [...(sources.get(file) ?? '').matchAll(imports)].some(([, target]) => isTarget(resolve(file, target))),
  );
}

/** What is wrong with a start, one line each. */
export function findFaults(start, sources) {
  const faults = [];
  const files = [...start.files.keys()];
  const through = (isTarget) => {
    const importers = importersOf(isTarget, start, sources);
    return importers.length > 0 ? `, imported by ${importers.join(', ')}` : '';
  };

  if (start.bytes > MOST_BYTES)
    faults.push(`${megabytes(start.bytes)} is more than ${megabytes(MOST_BYTES)}`);

  for (const [name, pattern] of LATE_LIBRARIES) {
    const found = new Set(files.filter((file) => pattern.test(file)).map(groupOf));
    if (found.size === 0) continue;
    const importers = through((target) => pattern.test(`node_modules/${target}/`));
    faults.push(`${name} (${[...found].join(', ')})${importers}`);
  }

  // Sheets, hosts and screens are all registered in this form.
  const lateImports = /\b(?:late|(?:late|inside|own)Screen)\(\s*\(\) =>\s*import\(\s*'([^']+)'/g;
  const loaded = new Set(files.map(withoutEnding));
  for (const [file, code] of sources) {
    const targets = [...code.matchAll(lateImports)].map(([, target]) => resolve(file, target));
    for (const target of targets.filter((one) => loaded.has(one))) {
      faults.push(`${target}, which ${file} loads late${through((one) => one === target)}`);
    }
    const isScreen = /^src\/app\/(.*\/)?(?!_layout|\+native-intent)[^/]+$/.test(file);
    const isLate = targets.length > 0 || /<Redirect|\bshowLate\(/.test(code);
    if (isScreen && !isLate && !EAGER_ROUTES.includes(file))
      faults.push(`${file}, a route without lateScreen`);
  }
  return faults;
}

const megabytes = (bytes) => `${(bytes / 1e6).toFixed(2)} MB`;

/** The package of a file, or its folder in the app. */
function groupOf(file) {
  const [, name] = /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(file) ?? [];
  return name ?? posix.dirname(file).split('/').slice(0, 3).join('/');
}

const LISTED = 20;

/** The start's size and its largest parts. */
export function describeStart({ bytes, files }) {
  const groups = new Map();
  for (const [file, size] of files) groups.set(groupOf(file), (groups.get(groupOf(file)) ?? 0) + size);
  const largest = [...groups].sort(([, one], [, other]) => other - one).slice(0, LISTED);
  const rest = bytes - largest.reduce((sum, [, size]) => sum + size, 0);
  return [
    `Before the first card the page loads ${megabytes(bytes)} of script (at most ${megabytes(MOST_BYTES)}):`,
    ...[...largest, ['everything else', rest]].map(
      ([name, size]) => `${(size / 1000).toFixed(0).padStart(7)} kB  ${name}`,
    ),
  ].join('\n');
}
