import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { arrangeAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { PREDICTION_CASH } from '@sandbox/world/tokens/catalogue.ts';
import type { TestApp } from '@test/testApp';
import { JOURNEYS } from '../storm/journeys';
import type { StormJourney } from '../storm/stormJourney';

/** Neither place has enough for it alone. */
const outOfBothPlaces = (name: string, trading: bigint, exchange: string): StormJourney => {
  const journey = JOURNEYS[name];
  if (!journey) throw new Error(`Nothing is called ${name}`);
  return {
    ...journey,
    async prepare(app: TestApp) {
      await journey.prepare?.(app);
      const { sandbox, person } = app;
      const held = balanceOf(sandbox, 'polygon', person.venue, PREDICTION_CASH);
      mint(sandbox, 'polygon', person.venue, PREDICTION_CASH, trading - held);
      arrangeAccount(sandbox, person.evm, { spot: exchange });
    },
  };
};

/** Everything that a person confirms and that moves money. */
export const CONFIRMATIONS: Readonly<Record<string, StormJourney>> = {
  ...JOURNEYS,
  'payout preparation out of both places': outOfBothPlaces('payout preparation', 20_000_000n, '40'),
  'exchange purchase out of both places': outOfBothPlaces('exchange purchase', 75_000_000n, '4'),
};
