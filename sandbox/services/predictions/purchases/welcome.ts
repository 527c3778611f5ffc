import type { Context } from 'hono';
import { backend, bodyOf, digest, type Json, notFound, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { tradingQuote } from '../../../world/markets/quotes.ts';
import { allEvents, isTrading } from '../../../world/markets/world.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { venueAccountOf } from '../../../world/venue/venueAccount.ts';

/** The first bet that is on the house: who gets it, on which markets, on what terms. */

/** Prices are quoted anew once a minute and hold for one more. */
const SLOT = 60_000;

export function welcome(sandbox: Sandbox): void {
  const accountOf = (person: Person) => {
    const { evm, venue } = addressesOf(sandbox, person.id);
    return { owner: evm, address: venue, accountId: `managed:${venue.toLowerCase()}` };
  };
  /** Apps that know of the larger budget say so; others get one dollar. */
  const termsFor = (c: Context): Json => {
    const isBudgeted = c.req.header('x-nuvra-welcome-budget') === '1.10';
    const common = { userPaymentUsd: '0', feesCovered: true };
    return isBudgeted
      ? { budgetUsd: '1.10', notionalUsd: '1.05', ...common }
      : { notionalUsd: '1', ...common };
  };
  const offerFor = (c: Context, person: Person): Json => {
    if (venueAccountOf(sandbox, person.id).fills.length > 0) return { eligible: false };
    const campaign = { campaignId: 'first-prediction', policyVersion: 3 };
    return { eligible: true, account: accountOf(person), ...campaign, terms: termsFor(c) };
  };

  const slotStart = () => Math.floor(sandbox.now() / SLOT) * SLOT;
  const outcomeOf = (market: WorldMarket, index: 0 | 1, terms: Json): Json => {
    const { bid, ask, tick } = tradingQuote(market, slotStart());
    const price = index === 0 ? (ask ?? 0.5) : 1 - (bid ?? 0.5);
    const shares = (Math.floor((Number(terms.notionalUsd) / price) * 100) / 100).toString();
    return {
      index,
      label: market.outcomes[index],
      tokenId: market.tokenIds[index],
      quoteId: digest('welcome quote', market.id, index, slotStart(), terms).slice(0, 24),
      expiresAt: new Date(slotStart() + 2 * SLOT).toISOString(),
      ...(terms.budgetUsd !== undefined && { budgetUsd: terms.budgetUsd, notionalUsd: terms.notionalUsd }),
      maximumPrice: Math.min(price + 2 * tick, 0.999).toFixed(3),
      averagePrice: price.toFixed(3),
      expectedShares: shares,
      payoutIfCorrectUsd: shares,
      estimatedFeesUsd: '0.02',
      feeReserveUsd: '0.05',
      requiredCollateralUsd: terms.budgetUsd === undefined ? '1.05' : '1.10',
    };
  };
  const marketRecord = (market: WorldMarket, terms: Json): Json => ({
    platform: 'polymarket',
    marketId: market.conditionId,
    question: market.question,
    description: market.event.description,
    resolutionSource: null,
    imageUrl: null,
    closesAt: new Date(market.event.endsAt).toISOString(),
    volume24h: market.event.volume24h,
    outcomes: [outcomeOf(market, 0, terms), outcomeOf(market, 1, terms)],
  });
  /** The ten most traded questions that are still open and not yet as good as decided. */
  const choice = (): WorldMarket[] =>
    allEvents(sandbox)
      .filter(
        ({ platform, odds, endsAt }) =>
          platform === 'polymarket' && odds.kind !== 'round' && endsAt > sandbox.now() + 86_400_000,
      )
      .sort((one, other) => other.volume24h - one.volume24h)
      .flatMap(({ markets }) => markets.slice(0, 1))
      .filter((market) => {
        const { price } = tradingQuote(market, slotStart());
        return isTrading(sandbox, market) && price > 0.1 && price < 0.9;
      })
      .slice(0, 10);
  const list = (terms: Json) => ({
    rankedBy: 'volume24h',
    markets: choice().map((market) => marketRecord(market, terms)),
  });

  const review = async (c: Context, person: Person): Promise<Json> => {
    const { accountId, marketId, outcomeIndex } = await bodyOf(c);
    const account = accountOf(person);
    if (accountId !== account.accountId) throw notFound('This account');
    const market = choice().find(({ conditionId }) => conditionId === String(marketId).toLowerCase());
    if (!market || (outcomeIndex !== 0 && outcomeIndex !== 1)) throw notFound('This market');
    const terms = termsFor(c);
    const { index, label, tokenId, quoteId, expiresAt, ...economics } = outcomeOf(
      market,
      outcomeIndex,
      terms,
    );
    return {
      version: 'first-prediction-review-v1',
      orderType: terms.budgetUsd === undefined ? 'FOK' : 'FAK',
      expiresAt,
      quoteId,
      account,
      market: marketRecord(market, terms),
      terms: { ...terms, ...economics },
      outcome: { index, tokenId, label },
    };
  };

  backend(sandbox, (routes) => {
    const path = '/v1/predictions/first-prediction';
    routes.get(`${path}/offer`, (c) => c.json(offerFor(c, requireCaller(sandbox, c))));
    routes.get(`${path}/markets`, (c) => {
      const offer = offerFor(c, requireCaller(sandbox, c));
      return c.json(offer.eligible ? { ...offer, ...list(termsFor(c)) } : offer);
    });
    routes.post(`${path}/prepare`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { eligible, campaignId, policyVersion } = offerFor(c, person);
      if (!eligible) throw new Refusal(403, 'NOT_ELIGIBLE', 'Your first prediction has been made already.');
      return c.json({ ...(await review(c, person)), campaignId, policyVersion });
    });

    // A look at the same screens that can never become an order.
    const preview = '/admin/first-prediction/preview';
    routes.get(`${preview}/markets`, (c) => {
      const account = accountOf(requireCaller(sandbox, c));
      return c.json({ readOnly: true, account, ...list(termsFor(c)) });
    });
    routes.post(`${preview}/prepare`, async (c) =>
      c.json({ ...(await review(c, requireCaller(sandbox, c))), readOnly: true }),
    );
  });
}
