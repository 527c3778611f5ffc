import { globSync } from 'node:fs';

/** The files that fit the pattern, in order. They have the same slashes on every system. */
export const findFiles = (pattern, options) =>
  globSync(pattern, options)
    .map((file) => file.replaceAll('\\', '/'))
    .sort();
