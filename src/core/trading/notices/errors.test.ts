/*
 * Pins down how thrown values become advice, messages and codes across the notices and their
 * neighbours. Tables feed in errors of different shapes, such as nested objects, real Errors, bare
 * strings and null, and the last test swaps the translator to show that texts are looked up late.
 */
import { inEnglish, provideTranslate } from '@/core/translate';
import { vaultError } from '../linked/signer/vaultErrors';
import { PURCHASE_BUSY_MESSAGE } from '../purchases/purchaseChecks';
import { PredictionSelfExcludedError } from '../selfExclusion';
import { parseEnableError } from '../setup/enableErrors';
import { parseBlockchainError } from './blockchainErrors';
import { getPredictionExecutionErrorMessage, getPredictionExecutionRecovery } from './executionErrors';

// The last three rows show that wording counts for real Errors: the same words in a plain object,
// or a code thrown as a bare string, end in the general advice. The numeric code 7 is passed over
// in favour of the message.
test.each([
  [{ code: 'OTHER', error: { code: 'PURCHASE_ACTIVE' } }, 'close', /^Close review An earlier/],
  [{ code: 'PREDICTION_SOURCE_CASH_INSUFFICIENT' }, 'fund', /^Add Polymarket funds Not enough/],
  [
    Object.assign(new Error('Purchase preparation expired. Review again.'), { code: 7 }),
    'refresh',
    /Terms expired/,
  ],
  [new Error('Purchase account changed'), 'refresh', /Account or cash/],
  [{ message: 'Purchase account changed' }, 'refresh', /Current terms unavailable/],
  ['PURCHASE_ACTIVE', 'refresh', /Current terms unavailable/],
])('the way out of %j', (error, action, words) => {
  const recovery = getPredictionExecutionRecovery(error, 'Polymarket');
  expect(recovery.action).toBe(action);
  expect(`${recovery.label} ${recovery.message}`).toMatch(words);
});

// A thrown string is not shown to the person; it gives the general sentence instead.
test('the message of whatever was thrown', () => {
  const thrown = [
    new Error('Own'),
    { error: { message: 'Inner' }, message: 'Outer' },
    { message: 'Outer' },
    'Text',
  ];
  expect(thrown.map(getPredictionExecutionErrorMessage)).toEqual([
    'Own',
    'Inner',
    'Outer',
    'Refresh current terms and try again.',
  ]);
});

test.each([
  [{ code: 4001 }, 'ACTION_REJECTED'],
  [{ code: 'CALL_EXCEPTION', revert: { args: ['result for condition not received yet'] } }, 'NOT_RESOLVED'],
  [{ shortMessage: 'execution reverted: ERC20: transfer amount exceeds balance' }, 'INSUFFICIENT_BALANCE'],
  ['nonce too low', 'NONCE_EXPIRED'],
  ['wallet busy: active action exists', 'REPLACEMENT_UNDERPRICED'],
  [{ code: 'constructor' }, 'UNKNOWN'],
  [null, 'UNKNOWN'],
])('the chain error %j is %s', (error, code) => expect(parseBlockchainError(error).code).toBe(code));

test('errors speak the language of the moment in which they are made', () => {
  provideTranslate((key) => key);
  const told = [
    parseBlockchainError({ code: 'TIMEOUT' }).message,
    vaultError('missing').message,
    parseEnableError(new Error('insufficient funds'), 'polymarket'),
    new PredictionSelfExcludedError().message,
    getPredictionExecutionErrorMessage(new Error(PURCHASE_BUSY_MESSAGE)),
    getPredictionExecutionErrorMessage(new Error('Too many extra agents.')),
  ];
  // English is put back before the assertion, so that a failed comparison does not leave the key
  // translator behind for later tests.
  provideTranslate(inEnglish);
  expect(told).toEqual([
    'trade.chainError.timedOut',
    'signer.error.missing',
    'tradingSetup.error.noGas',
    'trade.selfExcluded',
    'purchase.error.busy',
    'hyperliquid.error.tooManyAgents',
  ]);
});
