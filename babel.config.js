module.exports = (api) => {
  const isTest = api.env('test');
  const isBrowser = api.caller((caller) => caller?.platform === 'web') && !isTest;
  return {
    presets: [['babel-preset-expo', isBrowser ? { worklets: false, reanimated: false } : {}]],
    plugins: [
      // Unistyles rewrites stylesheets at build time; `root` tells it which files are ours.
      ['react-native-unistyles/plugin', { root: 'src' }],
      // A browser runs worklets as they are. The copies of their code that a phone's second runtime needs would
      // make up a good part of what it loads before the first screen.
      ...(isBrowser
        ? [['react-native-worklets/plugin', { omitNativeOnlyData: true, substituteWebPlatformChecks: true }]]
        : []),
      // Jest runs CommonJS, where a late `import()` must become a late `require()`.
      ...(isTest
        ? [
            () => ({
              pre() {
                this.file.set('@babel/plugin-proposal-dynamic-import', 'on');
              },
            }),
          ]
        : []),
    ],
  };
};
