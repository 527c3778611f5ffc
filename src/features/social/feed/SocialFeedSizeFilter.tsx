import type { SocialFeedSize } from '@/core/social/records/feedRecords';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import { getFeedSizeOptions } from './feedScopes';

const ICON = { name: 'options-outline', sf: 'line.3.horizontal.decrease' };
const ICON_WIDTH = 48;
const LABEL_WIDTH = 90;

/** Narrows the feed to trades of one size. */
export function SocialFeedSizeFilter({
  value,
  onValueChange,
}: {
  value: SocialFeedSize;
  onValueChange: (value: SocialFeedSize) => void;
}) {
  const { t } = useTranslation();
  const { fontScale } = useAppDimensions();
  const options = getFeedSizeOptions();
  const selected = options.find((option) => option.value === value) ?? options[0];
  const { title, compactLabel } = selected;
  return (
    <NativeMenu
      label={compactLabel ?? title}
      iconOnly={!compactLabel}
      icon={ICON}
      showChevron={false}
      variant={selected.value === 'all' ? 'ghost' : 'secondary'}
      menuTitle={t('social.feed.size.title', 'Trade size')}
      accessibilityLabel={t('social.feed.size.label', 'Filter by trade size, {{size}}', { size: title })}
      actions={options.map((option) => ({
        id: option.value,
        title: option.title,
        state: option === selected ? 'on' : 'off',
      }))}
      onSelect={(id) => {
        const chosen = options.find((option) => option.value === id);
        if (chosen) onValueChange(chosen.value);
      }}
      triggerTestID="social.feedSize.trigger"
      style={{
        flexShrink: 0,
        width: compactLabel ? ICON_WIDTH + LABEL_WIDTH * Math.max(1, fontScale) : ICON_WIDTH,
      }}
    />
  );
}
