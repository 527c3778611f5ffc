import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { arrangeAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { PREDICTION_CASH } from '@sandbox/world/tokens/catalogue.ts';
import { describeUnanswered, type MoneyJourney } from '@test/unanswered';
import { payout } from './payouts.fixture';
import { accountTransfer } from './transfers.fixture';

/** Neither the venue nor the exchange has enough for it alone, so that each is asked. */
const payoutOutOfBothPlaces: MoneyJourney = {
  ...payout,
  async prepare(app) {
    await payout.prepare?.(app);
    const { sandbox, person } = app;
    const held = balanceOf(sandbox, 'polygon', person.venue, PREDICTION_CASH);
    mint(sandbox, 'polygon', person.venue, PREDICTION_CASH, 20_000_000n - held);
    arrangeAccount(sandbox, person.evm, { spot: '40' });
  },
};

describeUnanswered({
  'a payout to the bank': payoutOutOfBothPlaces,
  'a transfer between accounts': accountTransfer('linked'),
});
