import { isBuiltin } from 'node:module';
import { fromJest } from './fromJest.mjs';

const { default: Runtime } = fromJest('jest-runtime');
const { createScriptTransformer } = fromJest('@jest/transform');
const { ModuleMap } = fromJest('jest-haste-map');

/** What Jest's runner asks for. Another answer would be kept under another name. */
const OPTIONS = {
  collectCoverage: false,
  collectCoverageFrom: [],
  coverageProvider: 'babel',
  isInternalModule: false,
  supportsDynamicImport: false,
  supportsExportNamespaceFrom: false,
  supportsStaticESM: false,
  supportsTopLevelAwait: false,
};

/** Which of a package's forms each project's environment takes. */
const CONDITIONS = {
  browser: { conditions: ['require', 'module-sync', 'node', 'default'] },
  android: { conditions: ['require', 'module-sync', 'node', 'default', 'react-native'] },
};

const projects = new Map();

function openProject(config) {
  const resolver = Runtime.createResolver(config, ModuleMap.create(config.rootDir));
  return createScriptTransformer(config).then((transformer) => ({ resolver, transformer }));
}

/** Compiles a file, and says which files it loads. */
export async function compileFile(config, file) {
  if (!/\.[cm]?[jt]sx?$/.test(file)) return [];
  if (!projects.has(config.id)) projects.set(config.id, openProject(config));
  const { resolver, transformer } = await projects.get(config.id);
  const options = CONDITIONS[config.displayName.name];
  const find = (name) => {
    try {
      return resolver.getMockModule(file, name, options) ?? resolver.resolveModule(file, name, options);
    } catch {
      // Named, but not installed: loaded on other systems only.
    }
  };
  try {
    const { code } = transformer.transform(file, OPTIONS);
    const names = [...code.matchAll(/\brequire\(["']([^"']+)["']\)/g)].map(([, name]) => name);
    return names.filter((name) => !isBuiltin(name)).flatMap((name) => find(name) ?? []);
  } catch {
    // The test that loads it says what is wrong.
    return [];
  }
}
