const { runInNewContext } = require('node:vm');

/** What the phone has besides the language, before any JavaScript has run. Timers: see timers.js. */
const HOST = ['console', 'global', 'process', 'queueMicrotask', 'TextEncoder', 'atob', 'btoa'];

/** What Node's engine has, and Hermes lacks or cannot be relied on for. */
const LACKING = [
  'WebAssembly',
  'SharedArrayBuffer',
  'Atomics',
  'Array.fromAsync',
  'Array.prototype.toSorted',
  'Promise.withResolvers',
  'Promise.try',
];

const INTL = ['Collator', 'NumberFormat', 'DateTimeFormat', 'getCanonicalLocales'];

/** Takes away all that Node adds (`Buffer`, `crypto`, `TextDecoder`, `fetch`, `URL`, …), and what Hermes lacks. */
exports.reduceToHermes = (phone) => {
  const language = runInNewContext('Object.getOwnPropertyNames(globalThis)');
  keepOnly(phone, [...language, ...HOST]);
  keepOnly(phone.Intl, INTL);
  for (const path of LACKING) {
    const names = path.split('.');
    const last = names.pop();
    delete names.reduce((owner, name) => owner[name], phone)[last];
  }
};

function keepOnly(owner, names) {
  for (const name of Object.getOwnPropertyNames(owner)) {
    if (!names.includes(name)) delete owner[name];
  }
}
