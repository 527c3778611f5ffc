import { describeUnanswered } from '@test/unanswered';
import { conversion, venueDeposit } from './transfers.fixture';

describeUnanswered({ 'a deposit into the venue': venueDeposit, 'a conversion to cash': conversion() });
