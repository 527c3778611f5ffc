import { createListeners } from './listeners';

test('a function that two have subscribed is called once, and until both have gone', () => {
  const listeners = createListeners<[string]>();
  const hear = jest.fn();
  const [one, other] = [listeners.subscribe(hear), listeners.subscribe(hear)];
  listeners.emit('first');
  expect(hear.mock.calls).toEqual([['first']]);
  one();
  one();
  listeners.emit('second');
  expect(hear).toHaveBeenCalledTimes(2);
  other();
  listeners.emit('third');
  expect(hear).toHaveBeenCalledTimes(2);
  expect(listeners.size).toBe(0);
});
