import { execFileSync } from 'node:child_process';

const sources = {
  'src/app/_layout.tsx': "export { RootLayout as default } from '@/shell/RootLayout';",
  'src/app/send.tsx': "export default lateScreen(() => import('@/features/send/SendScreen'), 'SendScreen');",
  'src/shell/sheets/registry.tsx': "content: late(\n  () => import('./ChatSheet'),\n  'ChatSheet',\n),",
  'src/shell/Card.tsx': "import type { Hex } from 'ox';\nimport { toHex } from 'viem/utils';",
};

/** The build's verdict on a start that holds these files, too. */
function faultsOf({ files = [] as string[], bytes = 3_900_000, more = {} }): string[] {
  const script = `
    const { findFaults } = await import('./tools/startCheck.mjs');
    const { files, bytes, sources } = JSON.parse(process.argv[1]);
    const start = { bytes, files: new Map(files.map((file) => [file, 1])) };
    console.log(JSON.stringify(findFaults(start, new Map(Object.entries(sources)))));`;
  const given = { files: [...Object.keys(sources), ...files], bytes, sources: { ...sources, ...more } };
  const args = ['--input-type=module', '--eval', script, JSON.stringify(given)];
  return JSON.parse(execFileSync(process.execPath, args, { encoding: 'utf8' }));
}

it.each<[Parameters<typeof faultsOf>[0], string[]]>([
  [{ files: ['node_modules/@noble/hashes/sha3.js'] }, []],
  [{ bytes: 3_910_000 }, ['3.91 MB is more than 3.90 MB']],
  [
    { files: ['node_modules/viem/_esm/index.js'] },
    ['a chain library (viem), imported by src/shell/Card.tsx'],
  ],
  [{ files: ['node_modules/@scure/bip39/wordlists/english.js'] }, ['a word list (@scure/bip39)']],
  [{ files: ['node_modules/canvaskit-wasm/bin/full/canvaskit.js'] }, ['Skia (canvaskit-wasm)']],
  [
    { files: ['src/shell/sheets/ChatSheet.web.tsx'] },
    ['src/shell/sheets/ChatSheet, which src/shell/sheets/registry.tsx loads late'],
  ],
  [
    { more: { 'src/app/feed/[id].tsx': "export { Post as default } from '@/features/feed/Post';" } },
    ['src/app/feed/[id].tsx, a route without lateScreen'],
  ],
])('the check of the start, given %j', (start, faults) => {
  expect(faultsOf(start)).toEqual(faults);
});
