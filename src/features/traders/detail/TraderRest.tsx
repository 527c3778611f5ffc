import { useTranslation } from '@/ui/language';
import { ListEnd } from '@/ui/lists/ListEnd';
import type { TraderPage } from './useTraderPage';

/** In place of what only a wallet's record tells, while that is on its way or could not be read. */
export function TraderRest({ page: { rest, readAgain } }: { page: TraderPage }) {
  const { t } = useTranslation();
  return (
    <ListEnd
      state={rest}
      message={t('trader.restFailed', 'The rest of this trader’s page could not be loaded.')}
      onRetry={readAgain}
      testID="prediction.trader.rest.error"
    />
  );
}
