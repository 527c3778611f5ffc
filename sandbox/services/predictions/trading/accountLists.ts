import { backend, type Json } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { findToken } from '../../../world/markets/world.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { type Fill, venueAccountOf, walletOf } from '../../../world/venue/venueAccount.ts';

/** What the venue gives back of the volume that somebody trades in a day. */
const REBATE = 0.0005;
/** The venue's number for "your order was filled". */
const FILLED = 2;

/** The venue's lists about a person's account: all but the keys come from what was traded. */
export function accountLists(sandbox: Sandbox): void {
  const toNotification = ({ tokenId, side, shares, price, hash, at }: Fill, index: number): Json => ({
    id: index + 1,
    type: FILLED,
    timestamp: Math.floor(at / 1000),
    payload: {
      condition_id: findToken(sandbox, tokenId)?.market.conditionId,
      asset_id: tokenId,
      side,
      matched_size: String(shares),
      price: String(price),
      transaction_hash: hash,
    },
  });

  /** One for each market of the day. */
  function rebatesOf(person: Person, trades: readonly Fill[], date: string): Json[] {
    const volumes = new Map<string, number>();
    for (const { tokenId, shares, price, at } of trades) {
      const market = findToken(sandbox, tokenId)?.market;
      if (!market || new Date(at).toISOString().slice(0, 10) !== date) continue;
      volumes.set(market.conditionId, (volumes.get(market.conditionId) ?? 0) + shares * price);
    }
    return [...volumes].map(([condition_id, volume]) => ({
      date,
      condition_id,
      maker_address: walletOf(sandbox, person.id),
      rebated_fees_usdc: (volume * REBATE).toFixed(6),
    }));
  }

  backend(sandbox, (routes) => {
    const list = (name: string, read: (person: Person, fills: readonly Fill[], date: string) => Json[]) =>
      routes.get(`/v1/predictions/polymarket/${name}`, (c) => {
        const person = requireCaller(sandbox, c);
        const date = c.req.query('date') ?? new Date(sandbox.now()).toISOString().slice(0, 10);
        return c.json({ data: read(person, venueAccountOf(sandbox, person.id).fills, date) });
      });
    const traded = (fills: readonly Fill[]) =>
      fills.filter(({ side, isMove }) => side !== 'REDEEM' && !isMove);

    list('notifications', (_person, fills) => traded(fills).map(toNotification));
    list('rebates/current', (person, fills, date) => rebatesOf(person, traded(fills), date));
    list('relayer/transactions', (_person, fills) =>
      fills.map(({ hash, at }) => ({
        transactionHash: hash,
        state: 'CONFIRMED',
        createdAt: new Date(at).toISOString(),
      })),
    );
    list('api-keys', () => []);
  });
}
