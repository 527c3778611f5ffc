/*
 * Serves token prices over a socket and a route, and keeps each person's price alerts. A socket
 * gets the whole price map when it connects and again with every tick of three seconds. The same
 * tick holds the alerts against the current prices. The alert routes work on the very objects that
 * the tick reads, so what they change counts from the next tick on.
 */
import type { WebSocket } from 'ws';
import { backend, bodyOf, type Json, needText, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { readAccessToken, requireCaller } from '../../world/people/people.ts';
import {
  dayChange,
  findToken,
  LISTED_TOKENS,
  type ListedToken,
  tokenPrice,
} from '../../world/tokens/catalogue.ts';

interface Alert {
  id: string;
  ownerId: string;
  tokenAddress: string;
  chain: string;
  alertType: string;
  isActive: boolean;
  triggeredAt: string | null;
  createdAt: string;
  /**
   * Whatever else the request carried, such as `targetPrice` or `percentageChange`, stays on the
   * alert as it was sent. Its type is unknown here, which is why `trigger` converts these values
   * with `Number`.
   */
  [field: string]: unknown;
}

const state = defineState(() => ({ alerts: new Map<string, Alert>(), watching: new Set<WebSocket>() }));

/** Prices by token address; coins that share an address stand under their chain's name, too. */
function priceMap(sandbox: Sandbox): Json {
  const now = sandbox.now();
  const prices: Json = {};
  const entryOf = (token: ListedToken) =>
    withGaps(
      {
        value: tokenPrice(token, now),
        priceChange24h: dayChange(token, now),
        updateUnixTime: Math.floor(now / 1000),
        updateHumanTime: new Date(now).toISOString(),
      },
      token.symbol,
      { priceChange24h: undefined },
    );
  for (const token of LISTED_TOKENS) {
    // The first token listed under an address keeps it, and later ones don't overwrite it. A
    // native coin that comes second is still found under its chain's key, which is `1:native` for
    // a chainID of 1.
    prices[token.address] ??= entryOf(token);
    if (token.is_native) prices[`${token.chainID}:native`] = entryOf(token);
  }
  return prices;
}

export function prices(sandbox: Sandbox): void {
  sandbox.onSocket('/api/price-service-ws', ({ socket, url }) => {
    // The token comes in the query of the socket's address. Without a valid one, the socket hears
    // of the error and stays out of `watching`, so no prices reach it.
    if (!readAccessToken(sandbox, url.searchParams.get('token') ?? '')) {
      socket.send(JSON.stringify({ type: 'AUTH_ERROR', message: 'Unauthorized' }));
      return;
    }
    state(sandbox).watching.add(socket);
    // Without this, the set would keep closed sockets, and the tick would go on sending to them.
    socket.on('close', () => state(sandbox).watching.delete(socket));
    socket.send(JSON.stringify(priceMap(sandbox)));
  });
  sandbox.onTick(3000, () => {
    const { watching, alerts } = state(sandbox);
    // The map is built and serialised once for all sockets, and not at all while nobody watches.
    // Alerts are checked either way.
    if (watching.size > 0) {
      const frame = JSON.stringify(priceMap(sandbox));
      for (const socket of watching) socket.send(frame);
    }
    for (const alert of alerts.values()) trigger(sandbox, alert);
  });

  backend(sandbox, (routes) => {
    routes.get('/price-service', (c) => {
      const all = priceMap(sandbox);
      // Without `addresses`, the whole map is returned. Both sides are lower-cased before they are
      // compared, so the spelling of an address doesn't matter, and keys like `1:native` can be
      // asked for as well.
      const wanted = c.req.query('addresses')?.toLowerCase().split(',');
      if (!wanted) return c.json(all);
      return c.json(
        Object.fromEntries(Object.entries(all).filter(([address]) => wanted.includes(address.toLowerCase()))),
      );
    });

    // The routes that list, count, change or delete alerts look only among these, so somebody
    // else's alert is answered like one that doesn't exist.
    const mine = (personId: string) =>
      [...state(sandbox).alerts.values()].filter(({ ownerId }) => ownerId === personId);
    routes.get('/price-alerts/stats', (c) => {
      const alerts = mine(requireCaller(sandbox, c).id);
      const active = alerts.filter(({ isActive }) => isActive).length;
      const triggered = alerts.filter(({ triggeredAt }) => triggeredAt).length;
      return c.json({ success: true, stats: { total: alerts.length, active, triggered } });
    });
    routes.get('/price-alerts', (c) => {
      const { tokenAddress, chain, isActive, limit = '50' } = c.req.query();
      // A filter that is left out or empty lets everything through. `isActive` arrives as text, so
      // the alert's boolean is turned into 'true' or 'false' to compare.
      const alerts = mine(requireCaller(sandbox, c).id).filter(
        (alert) =>
          (!tokenAddress || alert.tokenAddress === tokenAddress) &&
          (!chain || alert.chain === chain) &&
          (!isActive || String(alert.isActive) === isActive),
      );
      // `total` counts the matches before the limit cuts them: 60 matches under the default limit
      // give 50 alerts and a total of 60.
      return c.json({ success: true, alerts: alerts.slice(0, Number(limit)), total: alerts.length });
    });
    routes.post('/price-alerts', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const alertType = needText(body, 'alertType');
      // Which number must be there depends on the type. `Number.isFinite` doesn't convert, so a
      // missing goal and the text '5' are both refused.
      const goal = alertType === 'percentage_change' ? body.percentageChange : body.targetPrice;
      if (!['above', 'below', 'percentage_change'].includes(alertType) || !Number.isFinite(goal)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'The alert needs a known type and its price or change.');
      }
      // The body is spread first, so that the fields below win over whatever it says about owner,
      // id or state.
      const alert: Alert = {
        ...body,
        id: stableId('alert', person.id, state(sandbox).alerts.size, sandbox.now()),
        ownerId: person.id,
        tokenAddress: needText(body, 'tokenAddress'),
        chain: needText(body, 'chain'),
        alertType,
        isActive: true,
        triggeredAt: null,
        createdAt: new Date(sandbox.now()).toISOString(),
      };
      state(sandbox).alerts.set(alert.id, alert);
      return c.json({ success: true, alert }, 201);
    });
    routes.put('/price-alerts/:id', async (c) => {
      const alert = mine(requireCaller(sandbox, c).id).find(({ id }) => id === c.req.param('id'));
      if (!alert) throw notFound('This alert');
      // The id is also the key in the map, and the owner decides who finds the alert, so neither
      // may change. The rest is written onto the stored object itself; `isActive: true` arms an
      // alert that has gone off.
      const { id: _, ownerId: __, ...changes } = await bodyOf(c);
      Object.assign(alert, changes);
      return c.json({ success: true, alert });
    });
    routes.delete('/price-alerts/:id', (c) => {
      const alert = mine(requireCaller(sandbox, c).id).find(({ id }) => id === c.req.param('id'));
      if (!alert) throw notFound('This alert');
      state(sandbox).alerts.delete(alert.id);
      return c.json({ success: true });
    });
  });
}

/** An alert goes off once, then rests until somebody arms it again. */
function trigger(sandbox: Sandbox, alert: Alert): void {
  const token = findToken(alert.chain, alert.tokenAddress);
  // A resting alert, or one whose token isn't in the catalogue, is passed over without an error.
  if (!alert.isActive || !token) return;
  const price = tokenPrice(token, sandbox.now());
  // Signs don't count for a percentage: a goal of 5 is reached at a day's change of 5 as well as
  // of -5. The price goals include the price itself, so 'above' 100 goes off at exactly 100.
  const isReached =
    alert.alertType === 'percentage_change'
      ? Math.abs(dayChange(token, sandbox.now())) >= Math.abs(Number(alert.percentageChange))
      : alert.alertType === 'above'
        ? price >= Number(alert.targetPrice)
        : price <= Number(alert.targetPrice);
  if (!isReached) return;
  // The next tick skips the alert because of this, so the time below stays that of the first hit.
  alert.isActive = false;
  alert.triggeredAt = new Date(sandbox.now()).toISOString();
}
