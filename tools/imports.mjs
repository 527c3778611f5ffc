import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** The project's own files that a file names, by their paths without an ending. */
export function readImports(file) {
  const code = readFileSync(file, 'utf8');
  const addresses = code.matchAll(/\b(?:from|import|require)[\s(]*['"]((?:@\/|\.)[^'"]*)['"]/g);
  return [...addresses].map(([, address]) =>
    address.startsWith('@/') ? address.replace('@', 'src') : join(dirname(file), address),
  );
}
