const NativeEnvironment = require('jest-expo/src/preset/nativeEnvironment');
const { WebSocket } = require('ws');
const { reduceToHermes } = require('./hermes');
const { installTimers } = require('./timers');

/** One phone and one sandbox for each test file. The sandbox runs in plain Node, outside the phone's globals. */
module.exports = class PhoneEnvironment extends NativeEnvironment {
  constructor(config, context) {
    super(config, context);
    // Here, as the set-up files run before `setup`.
    reduceToHermes(this.global);
    this.stopTimers = installTimers(this.global);
  }

  async setup() {
    await super.setup();
    this.world = await startWorld();
    // See outside.ts.
    this.global.__outside = { ...this.world, require, fetch, AbortController, WebSocket };
  }

  async teardown() {
    // Timers that outlive the screens, such as that of the live odds, end with the app's process.
    this.stopTimers();
    await this.world?.stop();
    await super.teardown();
  }
};

async function startWorld() {
  // Hono's server replaces these two, and this process goes on to run other tests.
  const { Request, Response } = Object.getOwnPropertyDescriptors(globalThis);
  try {
    const world = await loadServer().startSandbox(0);
    require('../../../sandbox/services/nodes/sharedNodes.ts').sharedNodes(world.sandbox).areInUse = true;
    return world;
  } finally {
    Object.defineProperties(globalThis, { Request, Response });
  }
}

/** Node warns of the files that the sandbox shares with the app. `npm run sandbox` has a flag for this. */
function loadServer() {
  const { emitWarning } = process;
  process.emitWarning = (warning, options, ...rest) => {
    if (options?.code !== 'MODULE_TYPELESS_PACKAGE_JSON') emitWarning(warning, options, ...rest);
  };
  try {
    return require('../../../sandbox/server.ts');
  } finally {
    process.emitWarning = emitWarning;
  }
}
