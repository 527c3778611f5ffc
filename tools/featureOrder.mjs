// The features stand in an order: each uses only those below it. `src/features/README.md` has the list; this names
// every import that runs upward, and every folder that the list forgets or only imagines.
import { readdirSync, readFileSync } from 'node:fs';
import { findFiles } from './findFiles.mjs';
import { readImports } from './imports.mjs';

const root = 'src/features';
const listed = [
  ...readFileSync(`${root}/README.md`, 'utf8').matchAll(/^\| (`.+?`(?:, `.+?`)*) \|/gm),
].flatMap((line) => [...line[1].matchAll(/`(\w+)`/g)].map((name) => name[1]));
const folders = readdirSync(root, { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map((entry) => entry.name);
const faults = [
  ...folders
    .filter((name) => !listed.includes(name))
    .map((name) => `${name} is missing in ${root}/README.md`),
  ...listed
    .filter((name) => !folders.includes(name))
    .map((name) => `${root}/README.md lists ${name}, which isn't there`),
];

// Tests and fixtures may import upward, as they may between the layers.
for (const file of findFiles(`${root}/*/**/*.{ts,tsx}`)) {
  if (/\.(test|fixture)\./.test(file)) continue;
  const own = file.split('/')[2];
  for (const name of new Set(
    readImports(file).flatMap((path) => path.match(/^src\/features\/(\w+)\//)?.[1] ?? []),
  )) {
    if (listed.indexOf(name) < listed.indexOf(own))
      faults.push(`${file} uses ${name}, which stands above ${own}`);
  }
}

if (faults.length > 0) {
  console.error(`Features use only those below them (${root}/README.md):\n${faults.join('\n')}`);
  process.exit(1);
}
