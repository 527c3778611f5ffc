import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { arrangeAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { cashOf } from '@sandbox/world/money/pockets.ts';
import { PREDICTION_CASH } from '@sandbox/world/tokens/catalogue.ts';
import type { TestApp } from '@test/testApp';
import type { StormJourney } from './stormJourney';

/** In dollars. */
interface Cash {
  polymarket: number;
  hyperliquid: number;
  /** They have traded on the exchange, whose account then pays out of one place alone. */
  hasTraded?: boolean;
}

/**
 * The same journey of somebody who has their cash in these places, half of that on the exchange as margin. What it costs is
 * counted in both.
 */
export const outOf = ({ polymarket, hyperliquid, hasTraded }: Cash, journey: StormJourney): StormJourney => ({
  ...journey,
  async prepare(app: TestApp) {
    await journey.prepare?.(app);
    const { sandbox, person } = app;
    const held = balanceOf(sandbox, 'polygon', person.venue, PREDICTION_CASH);
    mint(sandbox, 'polygon', person.venue, PREDICTION_CASH, BigInt(polymarket) * 1_000_000n - held);
    const half = String(hyperliquid / 2);
    const abstraction = hasTraded ? 'unifiedAccount' : 'default';
    arrangeAccount(sandbox, person.evm, { spot: half, perps: half, abstraction });
  },
  async open(app) {
    const screen = await journey.open(app);
    return {
      ...screen,
      paid() {
        const cash = cashOf(app.sandbox, app.person.id);
        return -(cash.polymarket.total + cash.hyperliquid.total);
      },
    };
  },
});
