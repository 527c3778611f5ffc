import { formatCompactCurrency } from '@/core/figures';
import type { Translate } from '@/ui/language';
import { formatChatAge } from '../chatAge';
import type { TraderTalkBadge, TraderTalkPreview } from '../chatRecords';

type TalkPreviewState = 'error' | 'unready' | 'loaded' | 'empty';

/** What has come of asking for a preview. Nothing while it loads. */
export function getTalkPreviewState(
  preview: TraderTalkPreview | undefined,
  hasFailed: boolean,
): TalkPreviewState | undefined {
  if (hasFailed) return 'error';
  if (!preview) return undefined;
  if (preview.state === 'unready') return 'unready';
  return preview.messages.length > 0 ? 'loaded' : 'empty';
}

/** How long ago something was said. */
export function formatTalkAge(createdAt: string, now: number, t: Translate): string {
  const age = formatChatAge(createdAt, now);
  return age.endsWith('s') ? t('chat.talk.now', 'now') : age;
}

/** What a position is worth, as exactly as its holder shows it. */
export function formatTalkSize({
  exactSizeUsd,
  sizeBucket = '',
}: Pick<TraderTalkBadge, 'exactSizeUsd' | 'sizeBucket'>): string {
  if (exactSizeUsd == null) return sizeBucket;
  return formatCompactCurrency(exactSizeUsd).toLowerCase();
}
