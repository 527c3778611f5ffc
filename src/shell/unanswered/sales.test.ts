import { describeUnanswered } from '@test/unanswered';
import { sell } from './orders.fixture';

describeUnanswered({
  'a sale': sell('managed'),
  'a sale of a linked account': sell('linked'),
});
