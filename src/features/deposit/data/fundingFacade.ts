import type { FundingService } from '@/core/sdk/funding/FundingService';
import { t } from '@/ui/language';

const OPERATIONS = [
  'getDepositOptions',
  'createDepositIntent',
  'getDepositIntent',
  'listDepositIntents',
  'getDepositIntentStatus',
] as const;

export class FundingUnavailableError extends Error {
  override name = 'FundingUnavailableError';
  constructor() {
    super(t('deposit.unavailable', 'Add Funds needs a newer Nuvra version. Update the app and try again.'));
  }
}

/** The way of every deposit call to the backend. Throws when this version cannot do them all. */
export function getFundingFacade(
  sdk: { funding?: Partial<FundingService> } | null | undefined,
): Pick<FundingService, (typeof OPERATIONS)[number]> {
  const funding = sdk?.funding;
  if (!OPERATIONS.every((name) => typeof funding?.[name] === 'function')) throw new FundingUnavailableError();
  return funding as FundingService;
}
