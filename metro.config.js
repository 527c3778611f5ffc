const { readdirSync, readFileSync } = require('node:fs');
const { getDefaultConfig } = require('expo/metro-config');
const { below } = require('./tools/below');
const { countWorkers } = require('./tools/workers');

const config = getDefaultConfig(__dirname);

// What was compiled before a package got its mend is compiled anew.
const mends = readdirSync(`${__dirname}/patches`).map((file) =>
  readFileSync(`${__dirname}/patches/${file}`, 'utf8'),
);
config.cacheVersion = `${config.cacheVersion ?? ''}${mends.join('')}`;
// Each takes 600 MB, and whoever starts the app needs room for a browser, too.
config.maxWorkers = Math.min(config.maxWorkers, countWorkers(1.5e9));
// expo-sqlite brings its engine for the browser as a wasm file.
config.resolver.assetExts.push('wasm');
// The sandbox, the browser tests and the tools run in Node and never enter the app's bundle.
const outside = ['sandbox', 'e2e', 'dist', 'tools', 'jest', '.cache', 'test-results'];
config.resolver.blockList = outside
  .map((folder) => new RegExp(below(folder)))
  .concat(config.resolver.blockList ?? []);

// On the phone a file runs when one of its names is first used, not when it is imported. What must run at every start
// is therefore called from src/shell/start/startUp.ts. The browser gains nothing by it.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (entries, options, ...rest) => {
  const defaults = await getTransformOptions(entries, options, ...rest);
  return { ...defaults, transform: { ...defaults.transform, inlineRequires: options.platform !== 'web' } };
};

module.exports = config;
