import { describeUnanswered } from '@test/unanswered';
import { buy } from './orders.fixture';

describeUnanswered({
  'a purchase': buy('managed'),
  'a limit order': buy('managed', 0.9),
  'an order of a linked account': buy('linked'),
});
