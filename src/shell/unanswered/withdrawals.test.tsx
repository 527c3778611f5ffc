import { describeUnanswered } from '@test/unanswered';
import { withdrawal } from './transfers.fixture';

describeUnanswered({
  'a withdrawal from Polymarket': withdrawal('polymarket', '25'),
  'a withdrawal from Hyperliquid': withdrawal('hyperliquid', '32.5'),
});
