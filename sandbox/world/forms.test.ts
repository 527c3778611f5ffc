/*
 * Checks which parts of an answer are reworded at a given share, and which never are. The share is
 * module state that outlasts a test, so each test sets it before it asks.
 */
import { doneInSomeForm, inOtherForms, setShareOfForms } from './forms.ts';

const answer = {
  id: 'norlund',
  gameId: '1205142',
  volume: 12.5,
  price: '0.4',
  count: 3,
  createdAt: 1772452800,
  markets: [{ id: 'm1', volume: 7, live: true, note: null, title: '2.0 or more?' }],
  typedData: { message: { amount: 1.5 } },
};

const say = (share: number, path = '/api/sports/home') => {
  setShareOfForms(share);
  return inOtherForms(path, answer);
};

test('an answer says the same in other words, except where its contract fixes them', () => {
  expect(say(0)).toBe(answer);
  // 12.5 becomes '12.50', but 3 only '3', as a zero is added just after decimals. `createdAt`
  // stays because of its name, `typedData` as a whole.
  expect(say(1)).toEqual({
    ...answer,
    gameId: 1205142,
    volume: '12.50',
    price: '0.40',
    count: '3',
    markets: [{ ...answer.markets[0], volume: '7' }],
  });
  expect(say(1, '/api/v1/funding/cash-outs/active')).toBe(answer);
});

test('a share of it is chosen by record and field, in every run alike', () => {
  // Ids and field names decide what falls below 0.5, so renaming them in `answer` can break this.
  const some = say(0.5);
  expect(some).not.toEqual(say(0));
  expect(some).not.toEqual(say(1));
  expect(say(0.5, '/api/sports/live')).toEqual(some);
});

test('a message says null of what it leaves out, and the status alone can say that something is done', () => {
  setShareOfForms(1);
  const message = { type: 'SPORTS_SCORE_UPDATE', elapsed: undefined };
  expect(inOtherForms('/api/v1/ws', message)).toEqual({ ...message, elapsed: null });
  const done = { text: '{"success":true}', status: 200 };
  const told = ['/api/favorites', '/api/digest'].map((path) => doneInSomeForm(path, done));
  // The path's length picks the form: 14 characters, being even, give 204, and 11 give 202.
  expect(told).toEqual([
    { text: null, status: 204 },
    { ...done, status: 202 },
  ]);
  expect(doneInSomeForm('/api/auth/logout', done)).toBe(done);
  expect(doneInSomeForm('/api/favorites', { text: '{"success":false}', status: 200 }).status).toBe(200);
});
