import {
  ApiRequestError,
  HttpRequestError,
  TransportError,
  WebSocketRequestError,
} from '@nktkas/hyperliquid';
import { FormatError } from '@nktkas/hyperliquid/utils';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { captureHyperliquidError, classifyHyperliquidError } from './errors';

jest.mock('@/core/analytics/errors/handledErrors');

const http = (status: number) => new HttpRequestError({ response: new Response(null, { status }) });
const named = (name: string, message = '') => Object.assign(new Error(message), { name });

test.each([
  ['a price that does not fit', new FormatError('tick'), 'format', false, /^Invalid price or size/],
  ['a request that is wrong', named('ValidationError'), 'validation', false, /^Invalid Hyperliquid request/],
  ['a refusal', new ApiRequestError({}, 'Insufficient margin'), 'api', false, /^Insufficient margin$/],
  ['a rate limit', new ApiRequestError({}, 'Rate Limit exceeded'), 'api', true, /^Rate Limit exceeded$/],
  ['a refusal without a reason', new ApiRequestError({}), 'api', false, /^Hyperliquid rejected/],
  ['status 429', http(429), 'http', true, /^Too many/],
  ['status 503', http(503), 'http', true, /temporarily unavailable/],
  ['status 404', http(404), 'http', false, /^Network connection issue/],
  ['an abort', new HttpRequestError({ cause: named('AbortError') }), 'http', true, /timed out/],
  ['a closed socket', new WebSocketRequestError('closed'), 'websocket', true, /^Realtime connection issue/],
  ['a slow transport', new TransportError('Timed out'), 'transport', true, /request timed out/],
  ['a text', 'No', 'unknown', false, /^No$/],
  ['a blank message', new Error('  '), 'unknown', false, /^Fallback$/],
  ['a plain object', { name: 'FormatError', message: 'No' }, 'unknown', false, /^Fallback$/],
  ['nothing', undefined, 'unknown', false, /^Fallback$/],
])('classifies %s', (_, error, kind, retryable, text) => {
  expect(classifyHyperliquidError(error, 'Fallback')).toMatchObject({
    kind,
    retryable,
    userMessage: expect.stringMatching(text),
  });
});

test('an answer is reduced to four fields, and its status is no HTTP status', () => {
  const classified = classifyHyperliquidError(new ApiRequestError({ status: 'err', response: 'No' }, 'No'));
  expect(classified.response).toEqual({ status: 'err' });
  expect(classified).not.toHaveProperty('status');
});

test("a report carries the classification, and the caller's tags win", () => {
  const error = http(503);
  captureHyperliquidError(error, { operation: 'subscribe', tags: { feature: 'spot' } });
  expect(captureHandledError).toHaveBeenCalledWith(error, {
    location: 'hyperliquid.subscribe',
    level: 'error',
    tags: expect.objectContaining({ feature: 'spot', errorKind: 'http', retryable: true, httpStatus: 503 }),
    context: expect.objectContaining({ feature: 'perps', hyperliquidError: classifyHyperliquidError(error) }),
  });
});
