/** By these Expo's preset finds the package that asks for native code. Its own reader loses the brackets of a folder's name. */
exports.getSync = () =>
  new Error().stack.split('\n').map((line) => {
    const [, fileName = ''] = / \((.+):\d+:\d+\)$/.exec(line) ?? /at (.+):\d+:\d+$/.exec(line) ?? [];
    return { fileName };
  });
