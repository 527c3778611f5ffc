const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// expo-sqlite brings its engine for the browser as a wasm file.
config.resolver.assetExts.push('wasm');
// The sandbox, the browser tests and the tools run in Node and never enter the app's bundle.
const root = __dirname.replace(/[^\w/]/g, '\\$&');
const outside = new RegExp(`^${root}/(sandbox|e2e|dist|tools|jest|\\.cache|test-results)/.*`);
config.resolver.blockList = [outside].concat(config.resolver.blockList ?? []);

module.exports = config;
