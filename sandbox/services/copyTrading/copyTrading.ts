import {
  backend,
  bodyOf,
  digest,
  type Json,
  needText,
  notFound,
  pageOf,
  Refusal,
  stableId,
} from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { allEvents, quoteOf, resolutionOf } from '../../world/markets/world.ts';
import { requireCaller } from '../../world/people/people.ts';

interface Config {
  id: string;
  traderAddress: string;
  status: 'active' | 'paused';
  pauseReason: string | null;
  isAuthorized: boolean;
  createdAt: string;
  [field: string]: unknown;
}

/** A bet that the backend placed because a followed trader did. */
interface CopiedBet {
  id: string;
  configId: string;
  market: WorldMarket;
  shares: number;
  price: number;
  openedAt: number;
  closed?: { at: number; price: number };
}

interface Account {
  isSetUp: boolean;
  address: string;
  /** Dollars that the backend may trade with. */
  balance: number;
  configs: Config[];
  bets: CopiedBet[];
}

const STAKE = 10;

const accounts = defineState(() => new Map<string, Account>());

function accountOf(sandbox: Sandbox, personId: string): Account {
  const known = accounts(sandbox).get(personId);
  if (known) return known;
  const address = `0x${digest('copy trading', personId).slice(0, 40)}`;
  const fresh: Account = { isSetUp: false, address, balance: 100, configs: [], bets: [] };
  accounts(sandbox).set(personId, fresh);
  return fresh;
}

export function copyTrading(sandbox: Sandbox): void {
  const configOf = (personId: string, id: unknown): Config => {
    const config = accountOf(sandbox, personId).configs.find((one) => one.id === id);
    if (!config) throw notFound('This configuration');
    return config;
  };
  const setupRecord = ({ isSetUp, address }: Account) => ({
    status: isSetUp ? 'ready' : 'not_started',
    address,
  });
  /** The followed trader's next bet comes at once: ten dollars on the most traded open question. */
  const copyBet = (account: Account, config: Config): void => {
    const event = allEvents(sandbox)
      .filter(({ platform, endsAt }) => platform === 'polymarket' && endsAt > sandbox.now() + 86_400_000)
      .reduce((most, one) => (one.volume24h > most.volume24h ? one : most));
    const market = event.markets[0];
    if (!market || account.balance < STAKE) return;
    const price = quoteOf(sandbox, market).ask ?? 0.5;
    const id = stableId('copied bet', config.id, account.bets.length);
    account.balance -= STAKE;
    account.bets.push({
      id,
      configId: config.id,
      market,
      shares: STAKE / price,
      price,
      openedAt: sandbox.now(),
    });
  };
  const close = (account: Account, positionId: string, price: (bet: CopiedBet) => number): Json => {
    const bet = account.bets.find(({ id, closed }) => id === positionId && !closed);
    if (!bet) throw notFound('This position');
    bet.closed = { at: sandbox.now(), price: price(bet) };
    account.balance += bet.shares * bet.closed.price;
    return { success: true, position: betRecord(bet), balance: account.balance };
  };
  const betRecord = ({ id, configId, market, shares, price, openedAt, closed }: CopiedBet): Json => ({
    id,
    configId,
    conditionId: market.conditionId,
    tokenId: market.tokenIds[0],
    question: market.question,
    outcome: market.outcomes[0],
    shares,
    averagePrice: price,
    currentPrice: closed?.price ?? quoteOf(sandbox, market).price,
    status: closed ? 'closed' : 'open',
    openedAt: new Date(openedAt).toISOString(),
  });

  backend(sandbox, (routes) => {
    routes.get('/v1/copy-trading/configs', (c) =>
      c.json({ configs: accountOf(sandbox, requireCaller(sandbox, c).id).configs }),
    );
    routes.post('/v1/copy-trading/enable', async (c) => {
      const person = requireCaller(sandbox, c);
      const account = accountOf(sandbox, person.id);
      const body = await bodyOf(c);
      const traderAddress = needText(body, 'traderAddress');
      if (!account.isSetUp) throw new Refusal(409, 'SETUP_REQUIRED', 'Set up copy trading first.');
      const config: Config = {
        ...body,
        id: stableId('copy config', person.id, account.configs.length, sandbox.now()),
        traderAddress,
        status: 'active',
        pauseReason: null,
        isAuthorized: false,
        createdAt: new Date(sandbox.now()).toISOString(),
      };
      account.configs.push(config);
      return c.json({ config }, 201);
    });
    routes.post('/v1/copy-trading/disable', async (c) => {
      const person = requireCaller(sandbox, c);
      const config = configOf(person.id, (await bodyOf(c)).configId);
      const account = accountOf(sandbox, person.id);
      account.configs = account.configs.filter((one) => one !== config);
      return c.json({ success: true });
    });
    routes.post('/v1/copy-trading/pause/:id', async (c) => {
      const config = configOf(requireCaller(sandbox, c).id, c.req.param('id'));
      const { reason } = await bodyOf(c);
      Object.assign(config, { status: 'paused', pauseReason: typeof reason === 'string' ? reason : null });
      return c.json({ config });
    });
    routes.post('/v1/copy-trading/resume/:id', (c) => {
      const config = configOf(requireCaller(sandbox, c).id, c.req.param('id'));
      Object.assign(config, { status: 'active', pauseReason: null });
      return c.json({ config });
    });
    routes.put('/v1/copy-trading/config/:id', async (c) => {
      const config = configOf(requireCaller(sandbox, c).id, c.req.param('id'));
      const { id: _, isAuthorized: __, ...changes } = await bodyOf(c);
      Object.assign(config, changes);
      return c.json({ config });
    });

    routes.get('/v1/copy-trading/setup/status', (c) =>
      c.json(setupRecord(accountOf(sandbox, requireCaller(sandbox, c).id))),
    );
    routes.post('/v1/copy-trading/setup', (c) => {
      const account = accountOf(sandbox, requireCaller(sandbox, c).id);
      account.isSetUp = true;
      return c.json(setupRecord(account));
    });
    routes.get('/v1/copy-trading/balance', (c) => {
      const { balance, address } = accountOf(sandbox, requireCaller(sandbox, c).id);
      return c.json({ balance, currency: 'USD', address });
    });
    routes.post('/v1/copy-trading/withdraw', async (c) => {
      const account = accountOf(sandbox, requireCaller(sandbox, c).id);
      const body = await bodyOf(c);
      const destinationAddress = needText(body, 'destinationAddress');
      const amount = Number(body.amount);
      if (!(amount > 0)) throw new Refusal(400, 'INVALID_REQUEST', 'amount must be a positive number.');
      if (amount > account.balance)
        throw new Refusal(422, 'INSUFFICIENT_BALANCE', 'There is not enough to withdraw.');
      account.balance = Number((account.balance - amount).toFixed(6));
      const txHash = `0x${digest('copy withdrawal', destinationAddress, sandbox.now())}`;
      return c.json({ success: true, txHash, balance: account.balance });
    });
    routes.post('/v1/copy-trading/sell', async (c) => {
      const account = accountOf(sandbox, requireCaller(sandbox, c).id);
      const positionId = needText(await bodyOf(c), 'positionId');
      return c.json(close(account, positionId, ({ market }) => quoteOf(sandbox, market).bid ?? 0));
    });
    routes.post('/v1/copy-trading/redeem', async (c) => {
      const account = accountOf(sandbox, requireCaller(sandbox, c).id);
      const positionId = needText(await bodyOf(c), 'positionId');
      return c.json(
        close(account, positionId, ({ market }) => {
          const resolution = resolutionOf(sandbox, market);
          if (!resolution) throw new Refusal(409, 'NOT_RESOLVED', 'This market has not been decided yet.');
          return resolution.winner === 0 ? 1 : 0;
        }),
      );
    });

    routes.post('/v1/copy-trading/authorize/prepare', async (c) => {
      const config = configOf(requireCaller(sandbox, c).id, (await bodyOf(c)).configId);
      return c.json({
        configId: config.id,
        message: `Let Nuvra copy ${config.traderAddress}`,
        nonce: digest(config.id),
      });
    });
    routes.post('/v1/copy-trading/authorize/submit', async (c) => {
      const body = await bodyOf(c);
      const person = requireCaller(sandbox, c);
      const config = configOf(person.id, body.configId);
      needText(body, 'signature');
      if (!config.isAuthorized) copyBet(accountOf(sandbox, person.id), config);
      config.isAuthorized = true;
      return c.json({ config });
    });

    routes.get('/v1/copy-trading/trades', (c) => {
      const { bets } = accountOf(sandbox, requireCaller(sandbox, c).id);
      const { items, pagination } = pageOf(c, [...bets].reverse());
      return c.json({ trades: items.map(betRecord), total: bets.length, pagination });
    });
    routes.get('/v1/copy-trading/positions', (c) => {
      const { bets } = accountOf(sandbox, requireCaller(sandbox, c).id);
      const configId = c.req.query('configId');
      const open = bets.filter((bet) => !bet.closed && (!configId || bet.configId === configId));
      return c.json({ positions: open.map(betRecord), total: open.length });
    });
    routes.get('/v1/copy-trading/stats', (c) => {
      const { configs, bets } = accountOf(sandbox, requireCaller(sandbox, c).id);
      const profitUsd = bets.reduce(
        (sum, { shares, price, closed }) => sum + (closed ? shares * (closed.price - price) : 0),
        0,
      );
      return c.json({
        followed: configs.length,
        trades: bets.length,
        volumeUsd: bets.length * STAKE,
        profitUsd,
      });
    });
  });
}
