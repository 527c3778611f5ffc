import { startFastClock } from '@test/clock';
import { findRefused, provesNothingMoved } from './refusals';
import { NuvraError } from './sdk/NuvraError';

const refusal = (status: number, code: string, message: string) => new NuvraError(message, code, status);

test.each<[string, unknown, boolean | undefined, boolean]>([
  ['a plain refusal', refusal(400, 'INSUFFICIENT_BALANCE', 'Not enough cash'), undefined, true],
  ['too many requests', refusal(429, 'RATE_LIMITED', 'Too many requests'), undefined, true],
  ['a refusal in words', 'Insufficient balance for withdrawal', true, true],
  [
    'a market that has ended',
    refusal(400, 'MARKET_CLOSED', 'This market has already been resolved.'),
    undefined,
    true,
  ],
  ['no answer', refusal(0, 'NETWORK_ERROR', 'Failed to fetch'), undefined, false],
  ['a late answer', refusal(408, 'TIMEOUT', 'Request timeout'), undefined, false],
  ['a gateway that failed', refusal(502, 'BAD_GATEWAY', 'Bad gateway'), undefined, false],
  ['a conflict', refusal(409, 'CONFLICT', 'Conflict'), undefined, false],
  ['a second copy, told by its code', refusal(422, 'ALREADY_SUBMITTED', 'Refused'), undefined, false],
  ['a second copy, told in words', 'Invalid nonce: duplicate nonce.', true, false],
  [
    'a second copy, told by the cause',
    { status: 400, error: { message: 'duplicate order' } },
    undefined,
    false,
  ],
])('%s', (_, answer, isRefused, isProof) => {
  expect(provesNothingMoved(answer, isRefused)).toBe(isProof);
});

const isThere = async () => 'an order';
const isNotThere = async () => undefined;
const isSilent = () => Promise.reject(new Error('No answer'));

test.each([
  ['is listed late', [isNotThere, isNotThere, isThere], 'there'],
  ['is listed after a silence', [isSilent, isSilent, isSilent, isSilent, isThere], 'there'],
  ['is never listed', [isNotThere], 'not there'],
  ['was missing, and then nobody answered', [isNotThere, isNotThere, isNotThere, isSilent], 'unknown'],
])('what was refused and %s', async (_, looks, kind) => {
  startFastClock();
  const waiting = [...looks];
  const look = () => ((waiting.length > 1 ? waiting.shift() : waiting[0]) as typeof isThere)();
  expect(await findRefused(look, 3000)).toMatchObject({ kind });
});

test('a phone that falls asleep between two looks believes the second', async () => {
  const clock = startFastClock();
  const look = jest.fn(async () => void setTimeout(() => clock.skip(60_000)));
  expect(await findRefused(look, 3000)).toEqual({ kind: 'not there' });
  expect(look).toHaveBeenCalledTimes(2);
});

test('a service that keeps silent is not waited for again and again', async () => {
  const clock = startFastClock();
  const look = jest.fn(() => {
    clock.skip(30_000);
    return isSilent();
  });
  expect(await findRefused(look, 20)).toEqual({ kind: 'unknown' });
  expect(look).toHaveBeenCalledTimes(1);
});
