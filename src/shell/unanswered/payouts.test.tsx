import { describeUnanswered } from '@test/unanswered';
import { payout } from './payouts.fixture';
import { accountTransfer } from './transfers.fixture';

describeUnanswered({
  'a payout to the bank': payout,
  'a transfer between accounts': accountTransfer('linked'),
});
