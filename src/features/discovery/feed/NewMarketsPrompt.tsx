import { useTranslation } from '@/ui/language';
import { NewRowsPrompt, type NewRowsPromptProps } from '@/ui/lists/NewRowsPrompt';

/** Offers the markets that came while somebody was reading. */
export function NewMarketsPrompt(
  props: Pick<NewRowsPromptProps, 'count' | 'top' | 'headerRoom' | 'onPress'>,
) {
  const { t } = useTranslation();
  return (
    <NewRowsPrompt
      {...props}
      label={t('prediction.discovery.feed.newMarkets', {
        count: props.count,
        defaultValue_one: '{{count}} new market',
        defaultValue_other: '{{count}} new markets',
      })}
      testID="prediction.marketFeed.updates"
    />
  );
}
