// `npm run build`: the Android bundle (Hermes bytecode) and the web app, into dist/; then the check of the start.
// `npm run build -- web` builds one of them, `--output <folder>` elsewhere.
import { spawnSync } from 'node:child_process';
import { globSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { copyCanvasKit } from './canvasKit.mjs';
import { shortenStart } from './chunkNames.mjs';
import { describeStart, findFaults, readSources, readStart } from './startCheck.mjs';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { output: { type: 'string', default: 'dist' } },
});

copyCanvasKit();
for (const platform of positionals.length > 0 ? positionals : ['android', 'web']) {
  const folder = join(values.output, platform);
  const maps = platform === 'web' ? ['--source-maps', 'external'] : [];
  const { status } = spawnSync(
    process.execPath,
    ['node_modules/expo/bin/cli', 'export', '--platform', platform, '--output-dir', folder, ...maps],
    { stdio: 'inherit', env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' } },
  );
  if (status !== 0) process.exit(status ?? 1);
  if (platform === 'web') checkStart(folder);
  // All of public/ is exported, but a phone has its own Skia.
  else rmSync(join(folder, 'canvaskit.wasm'), { force: true });
}

function checkStart(folder) {
  shortenStart(folder);
  const start = readStart(folder);
  // The maps hold the source code, and were made for this check only.
  for (const map of globSync('**/*.map', { cwd: folder })) rmSync(join(folder, map));
  console.log(`\n${describeStart(start)}`);
  const faults = findFaults(start, readSources());
  if (faults.length === 0) return;
  console.error(
    `\nThis must not load before the first card:\n${faults.map((fault) => `  - ${fault}`).join('\n')}`,
  );
  console.error('Reach it through import() only; see "Adding things" in README.md.');
  process.exitCode = 1;
}
