import { findCosts } from '@test/altered';
import * as v from 'valibot';
import { PolymarketUserOrder, PolymarketUserTrade } from './userRecords';

const common = {
  id: '1',
  asset_id: 't',
  market: '0xc',
  side: 'BUY',
  price: '0.6',
  outcome: 'Yes',
  owner: 'o',
  timestamp: 1,
};

test('a trade needs its id and its token, an order its id; everything else may be missing', async () => {
  const maker = { asset_id: 't', matched_amount: 5, order_id: 'm', outcome: 'Yes', owner: 'o', price: '0.6' };
  const trade = { ...common, size: 12.5, status: 'MATCHED', trade_owner: 'o', taker_order_id: 'x' };
  const trades = await findCosts({ ...trade, maker_orders: [maker] }, v.parser(PolymarketUserTrade));
  expect(trades).toEqual({ all: ['id', 'asset_id'], record: [] });

  const order = { ...common, original_size: '9', size_matched: '0', order_owner: 'o', type: 'PLACEMENT' };
  const orders = await findCosts({ ...order, associate_trades: [] }, v.parser(PolymarketUserOrder));
  expect(orders).toEqual({ all: ['id'], record: [] });
  expect(v.parse(PolymarketUserTrade, trade)).toMatchObject({ size: '12.5', makerOrders: [] });
});
