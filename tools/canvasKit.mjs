// In a browser, Skia's engine is a file of its own. It is served from public/, and always that of the installed package.
import { copyFileSync, existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs';

const INSTALLED = 'node_modules/canvaskit-wasm/bin/full/canvaskit.wasm';
const SERVED = 'public/canvaskit.wasm';

/** Call it before the app is bundled or served. */
export function copyCanvasKit() {
  if (existsSync(SERVED) && readFileSync(SERVED).equals(readFileSync(INSTALLED))) return;
  // Builds run side by side: none may find half a file.
  const draft = `.cache/canvaskit-${process.pid}.wasm`;
  for (const folder of ['.cache', 'public']) mkdirSync(folder, { recursive: true });
  copyFileSync(INSTALLED, draft);
  renameSync(draft, SERVED);
}
