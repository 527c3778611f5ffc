import * as v from 'valibot';
import { BaseService } from '@/core/sdk/BaseService';
import { NuvraError } from '@/core/sdk/NuvraError';
import { messageOf } from './errorMessage';
import { networkError, parsePredictionsApiError } from './predictions/transport/errors';

const failureOf = (work: () => unknown): unknown => {
  try {
    work();
  } catch (error) {
    return error;
  }
};
const service = new BaseService({ getConfig: () => ({ baseUrl: '' }), getAccessToken: async () => null });
const answer = (status: number, body: unknown, statusText = '') =>
  service
    .handleResponse('/orders', new Response(JSON.stringify(body), { status, statusText }))
    .catch((error: unknown) => error);

test.each<[string, unknown, string | undefined]>([
  ['the backend', answer(400, { error: 'The market has closed' }), 'The market has closed'],
  ['a refused session', answer(401, { message: 'Sign in again' }), 'Sign in again'],
  ['a plain record of the backend', { error: { message: 'Too late' }, message: 'Refused' }, 'Too late'],
  ['the app', new Error('Enter a valid amount'), 'Enter a valid amount'],
  ['a refused session without words', answer(401, {}), undefined],
  ['HTTP', answer(502, 'no JSON record', 'Bad Gateway'), undefined],
  ['HTTP, to the predictions client', parsePredictionsApiError(new Response('', { status: 500 })), undefined],
  ['a time limit', new NuvraError('Request timeout', 'TIMEOUT', 408), undefined],
  ['a lost connection', new NuvraError('The Internet connection is lost', 'NETWORK_ERROR', 0), undefined],
  ['a lost connection, to the predictions client', networkError('gone'), undefined],
  ['fetch', new TypeError('Failed to fetch'), undefined],
  [
    'a browser that could not fetch a part of the app',
    Object.assign(new Error('Loading module /a.js failed.'), { name: 'AsyncRequireError' }),
    undefined,
  ],
  ['a cancelled request', new DOMException('signal is aborted without reason', 'AbortError'), undefined],
  ['a reader', failureOf(() => v.parse(v.string(), 1)), undefined],
  ['a wrapper that lost the code', new Error('Network request failed'), undefined],
  ['the text of an error', 'Request timeout after 30000ms', undefined],
  ['nobody', new Error(), undefined],
  ['no error at all', undefined, undefined],
])('what %s says', async (_who, error, expected) => {
  expect(messageOf(await error)).toBe(expected);
});
