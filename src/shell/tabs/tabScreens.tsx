import { openGuide } from '@/frame/guides';
import { useTranslation } from '@/ui/language';
import { TabPlaceholder } from './TabPlaceholder';

export function UpOrDownSection() {
  const { t } = useTranslation();
  return (
    <TabPlaceholder
      destination="up-down"
      onInfoPress={() => openGuide('upOrDown')}
      title={t('tabs.upDown', 'Up/Down')}
      line={t(
        'tabs.upDown.soon',
        'Quick rounds are on their way: will it go up or down in the next few minutes?',
      )}
    />
  );
}

export function SportsSection() {
  const { t } = useTranslation();
  return (
    <TabPlaceholder
      destination="sports"
      title={t('tabs.sports', 'Sports')}
      line={t('tabs.sports.soon', 'Live games and their odds are on their way.')}
    />
  );
}

export function FeedTabScreen() {
  const { t } = useTranslation();
  return (
    <TabPlaceholder
      destination="feed"
      title={t('tabs.feed', 'Social')}
      line={t('tabs.feed.soon', 'Soon you’ll see here what the traders you follow think comes next.')}
    />
  );
}
