const { relative } = require('node:path');
const { default: Sequencer } = require('@jest/test-sequencer');

/**
 * Those of the phone's form take the longest by far, then those that walk money through the whole app. Begun last, they
 * would run on alone for minutes.
 */
const ranks = [
  /^jest\/android\/(?:every|badLinks)/,
  /^jest\/android\//,
  /^src\/shell\/(?:unanswered|closed|storm|lies|lists)\//,
];
const rankOf = ({ path }) => {
  const file = relative('.', path).replaceAll('\\', '/');
  const rank = ranks.findIndex((pattern) => pattern.test(file));
  return rank < 0 ? ranks.length : rank;
};

module.exports = class LongestFirst extends Sequencer {
  async sort(tests) {
    const sorted = await super.sort(tests);
    return sorted.toSorted((one, other) => rankOf(one) - rankOf(other));
  }
};
