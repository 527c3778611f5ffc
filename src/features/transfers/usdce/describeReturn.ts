import type { Translate } from '@/ui/language';

/** What a card says of money that a bridge has given back. `isUsdce`: as the older dollar, and still not converted. */
export const describeReturn = (isUsdce: boolean, t: Translate): string =>
  isUsdce
    ? t('relay.card.usdce', 'It came back as USDC.e. No total counts it until you convert it.')
    : t('relay.status.refundedDetail', 'The bridge could not deliver, and sent your money back.');
