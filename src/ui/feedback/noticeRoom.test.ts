import { createElement } from 'react';
import { holdToast, releaseAllToasts } from './heldToasts';
import { useStandingNotice, useToastsAtTop } from './noticeRoom';

afterEach(() => {
  releaseAllToasts();
  useStandingNotice.setState({ name: '', height: 0 });
});

const show = (id: string, overlaps?: boolean) =>
  holdToast({ id, duration: 3000, position: 'top-center', overlaps, view: createElement('p') });
const haveRoom = () => useToastsAtTop.getState().haveRoom;

it('moves the screens down for every toast that does not lie over them, until the last has gone', () => {
  show('bookmarked', true);
  expect(haveRoom()).toBe(false);
  show('award');
  expect(haveRoom()).toBe(true);
  show('award', true);
  expect(haveRoom()).toBe(true);
  releaseAllToasts();
  expect(haveRoom()).toBe(false);

  // Below the notice it would lie over a title.
  useStandingNotice.setState({ name: 'update', height: 40 });
  show('bookmarked', true);
  expect(haveRoom()).toBe(true);
});
