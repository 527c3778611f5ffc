import { describeUnanswered } from '@test/unanswered';
import { cashSend, tokenSend } from './sends.fixture';

describeUnanswered({
  cash: cashSend,
  'a token whose sending is sponsored': tokenSend('base', 'USDC', '10'),
  'a coin whose sending is paid': tokenSend('bsc', 'BNB', '0.001'),
  SOL: tokenSend('solana', 'SOL', '0.1'),
});
