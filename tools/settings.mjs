// Names every setting of a build that README.md doesn't list.
import { globSync, readFileSync } from 'node:fs';

const [, list] = readFileSync('README.md', 'utf8').split('## Settings');
const code = ['app.config.ts', ...globSync('src/**/*.{ts,tsx}')]
  .map((file) => readFileSync(file, 'utf8'))
  .join('\n');
const settings = new Set([...code.matchAll(/process\.env\.EXPO_PUBLIC_(\w+)/g)].map(([, name]) => name));
// Only the builds for browser tests have it.
settings.delete('GALLERY');
// Those of the chains stand there by their beginnings.
const missing = [...settings].filter(
  (name) => !list.includes(`\`${name.replace(/(RPC|EXPLORER)_URL$/, '')}`),
);
if (missing.length > 0) {
  console.error(`README.md has to list these settings, too: ${missing.join(', ')}`);
  process.exit(1);
}
