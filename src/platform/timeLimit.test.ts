import { ANSWER_TIME_MS, limitAnswers, withTimeLimit } from './timeLimit';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** What became of a request once its time is over. */
async function outcomeAfter(limitMs: number, work: Promise<unknown>) {
  let outcome: unknown = 'waiting';
  work.then(
    () => (outcome = 'done'),
    (error: Error) => (outcome = error.name),
  );
  await jest.advanceTimersByTimeAsync(limitMs);
  return outcome;
}

const never = () => new Promise<never>(() => undefined);
/** An answer whose head arrives and whose body never does. */
const headOnly = () => Promise.resolve({ text: never, json: never, status: 200 } as unknown as Response);

test.each([
  ['no answer at all', () => limitAnswers(never)('https://a.test')],
  ['a body that stalls', async () => (await limitAnswers(headOnly)('https://a.test')).text()],
  ['a body that stalls, read as JSON', async () => (await limitAnswers(headOnly)('https://a.test')).json()],
])('%s ends like a lost connection', async (_, ask) => {
  const asked = ask();
  expect(await outcomeAfter(ANSWER_TIME_MS - 1, asked)).toBe('waiting');
  expect(await outcomeAfter(1, asked)).toBe('TypeError');
});

test('a request with a limit of its own keeps that one', async () => {
  const abortable: typeof fetch = (_, init) =>
    new Promise((_, reject) => {
      init?.signal?.addEventListener('abort', () => reject(init.signal?.reason));
    });
  const upload = withTimeLimit(2 * ANSWER_TIME_MS, (signal) =>
    limitAnswers(abortable)('https://a.test', { signal }),
  );
  expect(await outcomeAfter(ANSWER_TIME_MS + 1, upload)).toBe('waiting');
  expect(await outcomeAfter(ANSWER_TIME_MS, upload)).toBe('AbortError');
});

test('its sender can give it up before its time, with the reason that was given', async () => {
  const giveUp = new AbortController();
  const send = jest.fn<Promise<Response>, Parameters<typeof fetch>>(
    (_, init) =>
      new Promise((_, reject) => {
        init?.signal?.addEventListener('abort', () => reject(init.signal?.reason));
      }),
  );
  const asked = limitAnswers(send)('https://a.test', { signal: giveUp.signal });
  giveUp.abort(new RangeError('elsewhere'));
  expect(await outcomeAfter(0, asked)).toBe('RangeError');
  expect(jest.getTimerCount()).toBe(0);
});
