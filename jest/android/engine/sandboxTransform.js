/** A test that imports a file of the sandbox gets the one that runs outside the phone, with its state. */
exports.process = (_source, path) => ({
  code: `module.exports = globalThis.__outside.require(${JSON.stringify(path)});`,
});
