import { describeUnanswered } from '@test/unanswered';
import { buyCombo, sellCombo } from './combos.fixture';

describeUnanswered({ 'a combo': buyCombo(), 'the sale of a combo': sellCombo });
