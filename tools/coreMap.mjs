// `src/core/README.md` is the core's map. This names every folder that it forgets or only imagines, and keeps its list of
// the files that nothing uses yet. It can't see single exports that only callers outside know: they stay, too, and the
// map says how to tell them.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { findFiles } from './findFiles.mjs';
import { readImports } from './imports.mjs';

const map = 'src/core/README.md';
const text = readFileSync(map, 'utf8');
const lost = [...text.matchAll(/`([\w/]+\.tsx?)`/g)]
  .map(([, path]) => path)
  .filter((path) => !existsSync(`src/core/${path}`) && !existsSync(`src/${path}`));
const [folderRows, keptRows] = text
  .split('## Kept although nothing uses it')
  .map((part) => [...part.matchAll(/^\| `(.+?)` \| (.+?) \|/gm)]);
const listed = folderRows.map(([, name]) => name);
const kept = keptRows.flatMap(([, folder, files]) =>
  [...files.matchAll(/`(\w+)`/g)].map(([, name]) => `src/${folder}/${name}`),
);
const folders = readdirSync('src/core', { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map((entry) => entry.name);

// A file and its twins for other platforms are one.
const withoutEnding = (file) => file.replace(/(\.(web|native|android|ios|d))?\.tsx?$/, '');
const files = Map.groupBy(
  findFiles('src/**/*.{ts,tsx}').filter((file) => !/\.(test|test-d|fixture)\.tsx?$/.test(file)),
  withoutEnding,
);
const used = new Set();
const begins = [...files.keys()].filter((file) => /^src\/(app|shell)\//.test(file));
const next = [...readImports('index.ts'), ...begins];
while (next.length > 0) {
  const address = next.pop();
  const file = files.has(address) ? address : `${address}/index`;
  if (used.has(file)) continue;
  used.add(file);
  next.push(...(files.get(file) ?? []).flatMap(readImports));
}
const unused = [...files.keys()].filter((file) => !used.has(file));

const faults = [
  ...lost.map((path) => `it names ${path}, which isn't there`),
  ...folders.filter((name) => !listed.includes(name)).map((name) => `src/core/${name} is missing there`),
  ...listed.filter((name) => !folders.includes(name)).map((name) => `it lists ${name}, which isn't there`),
  ...unused
    .filter((file) => !kept.includes(file))
    .map(
      (file) =>
        `${file} is used by nothing but tests: call it a fixture, list it if code outside may rely on its names, or else delete it`,
    ),
  ...kept
    .filter((file) => !unused.includes(file))
    .map((file) => `${file} is ${files.has(file) ? 'used now' : 'gone'}: take it off the list`),
];
if (faults.length > 0) {
  console.error(`The map of the core (${map}) has to be true:\n${faults.join('\n')}`);
  process.exit(1);
}
