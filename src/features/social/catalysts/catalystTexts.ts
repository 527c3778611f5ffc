import type { SocialCatalyst } from '@/core/social/records/catalystRecords';
import { t } from '@/ui/language';

/** Where a catalyst points to. Nothing for a direction that this version does not know. */
export function getDirectionLabel({ directionalContext: { kind } }: SocialCatalyst): string | undefined {
  switch (kind) {
    case 'leaning_yes':
      return t('social.catalyst.leaningYes', 'Leaning Yes');
    case 'leaning_no':
      return t('social.catalyst.leaningNo', 'Leaning No');
    case 'mixed':
      return t('social.catalyst.mixed', 'Mixed signals');
    default:
      return undefined;
  }
}

/** Whether anybody has given sources that speak against it. */
export function getCoverageLabel({ counterSignals }: SocialCatalyst): string | undefined {
  switch (counterSignals.status) {
    case 'none':
      return t('social.catalyst.noCounterSignals', 'No counter-signals yet');
    case 'pending':
      return t('social.catalyst.pendingCounterSignals', 'A counter-signal is being reviewed');
    case 'available':
      if (counterSignals.count === null) return undefined;
      return t('social.catalyst.counterSignals', {
        count: counterSignals.count,
        defaultValue_one: '{{count}} counter-signal',
        defaultValue_other: '{{count}} counter-signals',
      });
    default:
      return undefined;
  }
}
