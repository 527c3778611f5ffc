const BrowserEnvironment = require('jest-fixed-jsdom');

/** A browser. Its fake timers go on from the time that a test has, not from this machine's. */
module.exports = class extends BrowserEnvironment {
  constructor(...parts) {
    super(...parts);
    const timers = this.fakeTimersModern;
    const begin = timers.useFakeTimers;
    timers.useFakeTimers = (options) => begin.call(timers, { now: this.global.Date.now(), ...options });
  }
};
