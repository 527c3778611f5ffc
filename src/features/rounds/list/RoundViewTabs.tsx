import { ROUND_TIMEFRAMES } from '@/core/rounds/groupedCatalog';
import type { UpOrDownAssetGroup } from '@/core/rounds/round';
import { useTranslation } from '@/ui/language';
import { SectionTabs } from '@/ui/sheets/SectionTabs';
import { SAVED_ROUNDS } from './roundSeries';
import { upOrDownListScreenStyles as styles } from './upOrDownListScreenStyles';
import { getTimeframeLabel } from './useUpOrDownBookmarks';

interface RoundViewTabsProps {
  view: string;
  onChange: (view: string) => void;
  groups: readonly UpOrDownAssetGroup[];
  hasSaved: boolean;
}

/** What is saved, the lengths of rounds, and the coins: one of them is chosen. */
export function RoundViewTabs({ view, onChange, groups, hasSaved }: RoundViewTabsProps) {
  const { t } = useTranslation();
  const saved = { key: SAVED_ROUNDS, label: t('upOrDown.list.saved', 'Saved'), icon: { name: 'bookmark' } };
  return (
    <SectionTabs
      variant="filter"
      items={[
        ...(hasSaved ? [saved] : []),
        ...ROUND_TIMEFRAMES.map((timeframe) => ({ key: timeframe, label: getTimeframeLabel(timeframe) })),
        ...groups.map(({ asset, icon }) => ({ key: asset, label: asset, icon: { source: icon } })),
      ]}
      activeKey={view}
      onChange={onChange}
      accessibilityLabel={t('upOrDown.list.view', 'Rounds by length or coin')}
      testID="upOrDown.view"
      containerStyle={styles.timeframeSelector}
      contentContainerStyle={styles.timeframes}
    />
  );
}
