module.exports = (api) => {
  const isTest = api.env('test');
  return {
    presets: ['babel-preset-expo'],
    plugins: [
      // Unistyles rewrites stylesheets at build time; `root` tells it which files are ours.
      ['react-native-unistyles/plugin', { root: 'src' }],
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
