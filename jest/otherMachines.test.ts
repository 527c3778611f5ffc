import { spawnSync } from 'node:child_process';
import { posix, win32 } from 'node:path';

/** Has Node name files as it does on Windows. */
const asOnWindows = `
  import fs from 'node:fs';
  import { syncBuiltinESMExports } from 'node:module';
  const { globSync, readFileSync } = fs;
  fs.globSync = (...given) => globSync(...given).map((file) => file.replaceAll('/', '\\\\'));
  fs.readFileSync = (file, ...given) => readFileSync(file.replaceAll?.('\\\\', '/') ?? file, ...given);
  syncBuiltinESMExports();
`;

test.each([['tools/coreMap.mjs'], ['tools/gatherTexts.mjs', '--check']])(
  '%s says the same on Windows',
  (...script) => {
    const run = (...options: string[]) => {
      const { status, stderr } = spawnSync(process.execPath, [...options, ...script], { encoding: 'utf8' });
      return { status, stderr };
    };
    expect(run('--import', `data:text/javascript,${encodeURIComponent(asOnWindows)}`)).toEqual(run());
  },
);

test.each([
  ['/home/ann/nuvra (1)/', posix],
  ["/src/A & B's [nuvra] $1/", posix],
  ['C:\\Users\\Ann Émile\\nuvra (1)\\', win32],
])('a project in %s finds its folders', (root, path) => {
  jest.doMock('node:path', () => path);
  jest.doMock('node:fs', () => ({ realpathSync: { native: () => root } }));
  jest.isolateModules(() => {
    const { below } = require('../tools/below');
    const isInside = (file: string) => new RegExp(below('src')).test(path.normalize(root + file));
    expect(['src/app/index.tsx', 'srcs/a.ts', 'jest/src/a.ts'].map(isInside)).toEqual([true, false, false]);
  });
});
