import { roomOfPath } from './useCurrentRoomId';

test.each([
  ['/prediction/social/post/p1', '', 'social-post:p1'],
  ['/prediction/rain-in-rome?tab=book', '', 'market:polymarket:rain-in-rome'],
  ['/prediction/positions', '', 'global'],
  ['/prediction/category/politics', '0x1', 'market:polymarket:0x1'],
  ['/prediction/first-prediction', '', 'global'],
  ['/prediction', '', 'global'],
  ['/perps/BTC', '', 'market:hyperliquid:BTC'],
  ['/perps/orders', '', 'global'],
  ['/chat/market%3Apolymarket%3Arain', '', 'market:polymarket:rain'],
  ['/sports', '', 'global'],
])('%s with condition "%s" belongs to %s', (path, conditionId, roomId) => {
  expect(roomOfPath(path, conditionId)).toBe(roomId);
});
