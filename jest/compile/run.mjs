/**
 * Fills Jest's empty cache: compiles what the tests load, each file once and on all cores. Without it every one of
 * Jest's workers compiles the whole app for itself, which makes up a quarter of a run.
 */
import { globSync } from 'node:fs';
import { resolve, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { countWorkers } from '../../tools/workers.js';
import { fromJest } from './fromJest.mjs';

// As Jest sets it. What is compiled for another form of the app does not count.
process.env.NODE_ENV ??= 'test';

const { configs } = await fromJest('jest-config').readConfigs({ _: [], $0: '' }, [process.cwd()]);
const { Worker } = fromJest('jest-worker');
const workers = new Worker(fileURLToPath(import.meta.resolve('./compileFile.mjs')), {
  numWorkers: countWorkers(),
  exposedMethods: ['compileFile'],
});

/** The app in its phone's form finds its routes by the names of their files. */
const ROUTES = { android: globSync('src/app/**/*.tsx') };
const TESTS = globSync('{src,sandbox,jest}/**/*.test.{ts,tsx}');

async function compileProject(config) {
  const { displayName, roots, setupFiles, setupFilesAfterEnv, testPathIgnorePatterns } = config;
  const ignored = new RegExp(testPathIgnorePatterns.join('|'));
  const isTest = (file) => roots.some((root) => file.startsWith(root + sep)) && !ignored.test(file);
  const tests = TESTS.map((file) => resolve(file)).filter(isTest);
  const routes = (ROUTES[displayName.name] ?? []).map((file) => resolve(file));
  const seen = new Set();
  const visit = async (file) => {
    if (seen.has(file)) return;
    seen.add(file);
    await Promise.all((await workers.compileFile(config, file)).map(visit));
  };
  await Promise.all([...setupFiles, ...setupFilesAfterEnv, ...routes, ...tests].map(visit));
}

// The third project is a single test, which compiles the app in a form of its own while the others run.
await Promise.all(configs.filter(({ displayName }) => displayName.name !== 'theme').map(compileProject));
await workers.end();
