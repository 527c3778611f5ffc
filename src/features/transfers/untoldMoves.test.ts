import { startTestApp } from '@test/testApp';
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
