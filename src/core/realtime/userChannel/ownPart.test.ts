import * as v from 'valibot';
import { readOwnPart } from './ownPart';
import { PolymarketUserTrade } from './userRecords';

const maker = (owner: string, asset_id: string, matched_amount: string, price: string) => ({
  asset_id,
  matched_amount,
  order_id: `order of ${owner}`,
  owner,
  price,
});
const sale = {
  ...{ id: '1', asset_id: 'yes', side: 'SELL', size: '1000', price: '0.45' },
  ...{ owner: 'ada', trade_owner: 'eve', taker_order_id: 'order of eve' },
};
const bob = maker('bob', 'yes', '990', '0.46');
/** As the venue tells it to a maker: all of it is called the taker's. */
const heardByMaker = { ...sale, owner: 'eve', trader_side: 'MAKER' };
const ada = { ...maker('ada', 'yes', '10', '0.37'), maker_address: '0xAda' };

test.each([
  [
    'an order that somebody else’s sale has filled',
    { ...sale, maker_orders: [bob, maker('ada', 'yes', '10', '0.47')] },
    { orderId: 'order of ada', side: 'BUY', size: '10', price: '0.47' },
  ],
  [
    'the sale of one outcome, filled by a sale of the other',
    { ...sale, maker_orders: [bob, maker('ada', 'no', '10', '0.52')] },
    { orderId: 'order of ada', side: 'SELL', size: '10', price: '0.52' },
  ],
  [
    'two orders at once',
    { ...sale, maker_orders: [maker('ada', 'yes', '10', '0.48'), bob, maker('ada', 'yes', '30', '0.44')] },
    { orderId: 'order of ada', side: 'BUY', size: '40', price: '0.45' },
  ],
  [
    'an order known by its id alone',
    { ...sale, owner: 'eve', maker_orders: [bob, maker('known', 'yes', '10', '0.47')] },
    { orderId: 'order of known', side: 'BUY', size: '10', price: '0.47' },
  ],
  [
    'an order that took from others',
    { ...sale, owner: 'eve', maker_orders: [bob] },
    { orderId: 'order of eve', side: 'SELL', size: '1000', price: '0.45' },
  ],
  ['a trade that says nothing of one’s part', { ...sale, maker_orders: [bob] }, {}],
  [
    'an order that rested, by its wallet',
    { ...heardByMaker, maker_orders: [{ ...bob, maker_address: '0xbob' }, ada] },
    { orderId: 'order of ada', side: 'BUY', size: '10', price: '0.37' },
  ],
  [
    'the same without a word about whose part is told',
    { ...heardByMaker, trader_side: undefined, maker_orders: [bob, ada] },
    { orderId: 'order of ada', side: 'BUY', size: '10', price: '0.37' },
  ],
  ['an order that rested, and is not in the list', { ...heardByMaker, maker_orders: [bob] }, {}],
  [
    'an order that took from others, by its own word',
    { ...sale, trader_side: 'TAKER', maker_orders: [bob] },
    { orderId: 'order of eve', side: 'SELL', size: '1000', price: '0.45' },
  ],
])('%s', (_name, told, own) => {
  const trade = v.parse(PolymarketUserTrade, told);
  expect(readOwnPart(trade, (orderId) => orderId === 'order of known', '0xada')).toEqual(own);
});
