import { startFastClock } from '@test/clock';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import * as v from 'valibot';
import { keepUntoldMoves } from './untoldMoves';

test('a screen that has told of its move does not make the app forget another one that is under way', async () => {
  await startTestApp();
  const tell = jest.fn();
  const schema = v.string();
  const moves = keepUntoldMoves({ name: 'move', key: 'move', schema, hasMoved: async () => true, tell });
  let end = () => {};
  const first = moves.whileMoving('first', () => new Promise<void>((resolve) => (end = resolve)));
  await moves.whileMoving('second', async () => undefined);
  await moves.forget();
  end();
  await first;
  await moves.tellOfEnd();
  await moves.tellOfEnd();
  expect(tell.mock.calls).toEqual([[true]]);
});

test('what is read late of an earlier move is not told of the one that has followed it', async () => {
  const clock = startFastClock();
  await startTestApp();
  const tell = jest.fn();
  let answer = (_hasMoved: boolean) => {};
  const hasMoved = jest.fn(async () => true);
  hasMoved.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const moves = keepUntoldMoves({ name: 'move', key: 'move', schema: v.string(), hasMoved, tell });
  await moves.whileMoving('first', async () => undefined);
  clock.skip(240_000);
  const lateLook = moves.tellOfEnd();
  await waitFor(() => expect(hasMoved).toHaveBeenCalled());
  await moves.whileMoving('second', async () => undefined);
  await moves.tellOfEnd();
  answer(false);
  await lateLook;
  expect(tell.mock.calls).toEqual([[true]]);
});
