const { realpathSync } = require('node:fs');
const { resolve } = require('node:path');

const root = realpathSync.native(resolve(__dirname, '..'));

/** A regular expression for what lies in this folder of the project, wherever that lies itself, and on any system. */
exports.below = (folder) => {
  const place = resolve(root, folder);
  const pattern = place.replace(/[\\/]|([$()*+.?[\]^{|}])/g, (_, special) =>
    special ? `\\${special}` : '[\\\\/]',
  );
  return `^${pattern}[\\\\/]`;
};
