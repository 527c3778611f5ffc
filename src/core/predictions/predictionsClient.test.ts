/*
 * Checks which token a renewal reports as refused, and that the shared client lives until it is
 * reset. The session functions are mocked so that reading yields 'first' and renewing yields
 * 'second'; the recorded calls thus show where a token came from.
 */
import { getAccessToken, onUnauthorized } from '@/core/session';
import {
  getPredictionsClient,
  getPredictionsClientToken,
  PREDICTIONS_BASE_URL,
  predictionsAuthOptions,
  resetPredictionsClient,
} from './predictionsClient';

jest.mock('@/core/session', () => ({ getAccessToken: jest.fn(), onUnauthorized: jest.fn() }));

beforeEach(() => {
  // The module keeps its client and remembered token between tests, so both are cleared first.
  resetPredictionsClient();
  jest.mocked(getAccessToken).mockResolvedValue('first');
  jest.mocked(onUnauthorized).mockResolvedValue('second');
});

test('there is one client until it is reset, at the backend without its "/api"', () => {
  const client = getPredictionsClient();
  expect(getPredictionsClient()).toBe(client);
  resetPredictionsClient();
  expect(getPredictionsClient()).not.toBe(client);
  expect(PREDICTIONS_BASE_URL).toBe('http://localhost:8787');
});

test('a renewal names the refused token: the request’s own, else the last one handed out', async () => {
  const { onTokenRefresh } = predictionsAuthOptions;
  // This read does not touch the remembered token, so the first renewal below still has none to
  // name.
  await getPredictionsClientToken();
  await onTokenRefresh();
  await onTokenRefresh();
  await onTokenRefresh('own');
  await predictionsAuthOptions.getAccessToken();
  await onTokenRefresh();
  expect(jest.mocked(onUnauthorized).mock.calls).toEqual([[''], ['second'], ['own'], ['first']]);
  jest.mocked(onUnauthorized).mockResolvedValueOnce(null);
  await expect(onTokenRefresh()).rejects.toThrow('Sign in with your current account');
});
