import { readFileSync } from 'node:fs';
import { posix } from 'node:path';

/** The project's own files that a file names, by their paths without an ending. */
export function readImports(file) {
  const code = readFileSync(file, 'utf8');
  const addresses = code.matchAll(/\b(?:from|import|require)[\s(]*['"]((?:@\/|\.)[^'"]*)['"]/g);
  return [...addresses].map(([, address]) =>
    address.startsWith('@/') ? address.replace('@', 'src') : posix.join(posix.dirname(file), address),
  );
}
