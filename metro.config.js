const { readFileSync } = require('node:fs');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// What was compiled before a package got its mend is compiled anew.
config.cacheVersion = `${config.cacheVersion ?? ''}${readFileSync(`${__dirname}/tools/patchPackages.mjs`, 'utf8')}`;
// expo-sqlite brings its engine for the browser as a wasm file.
config.resolver.assetExts.push('wasm');
// The sandbox, the browser tests and the tools run in Node and never enter the app's bundle.
const root = __dirname.replace(/[^\w/]/g, '\\$&');
const outside = new RegExp(`^${root}/(sandbox|e2e|dist|tools|jest|\\.cache|test-results)/.*`);
config.resolver.blockList = [outside].concat(config.resolver.blockList ?? []);

// On the phone a file runs when one of its names is first used, not when it is imported. What must run at every start
// is therefore called from src/shell/start/startUp.ts. The browser gains nothing by it.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (entries, options, ...rest) => {
  const defaults = await getTransformOptions(entries, options, ...rest);
  return { ...defaults, transform: { ...defaults.transform, inlineRequires: options.platform !== 'web' } };
};

module.exports = config;
