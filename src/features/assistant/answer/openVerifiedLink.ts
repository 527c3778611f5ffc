import { ANALYTICS_EVENTS } from '@/core/analytics/events';
import { track } from '@/core/analytics/track';
import type { AssistantCitation } from '@/core/predictions/assistant/assistantRecords';
import { showAlert } from '@/platform/alerts';
import { t } from '@/ui/language';
import { openCitationUrl } from '../sources/openCitation';
import { parseSafeCitationUrl } from './safeLinks';

/** Opens a link that stands in an answer's text, but only if it is one of the answer's sources. */
export async function openVerifiedLink(url: string, citations: readonly AssistantCitation[]): Promise<void> {
  const safe = parseSafeCitationUrl(url);
  const isVerified =
    safe !== null && citations.some((citation) => parseSafeCitationUrl(citation.url) === safe);
  if (!isVerified) {
    showAlert(
      t('assistant.link.blocked', 'Unverified link blocked'),
      t('assistant.link.blockedHint', 'Open verified links from Sources & checks instead.'),
    );
    return;
  }
  const { status } = await openCitationUrl(safe);
  if (status === 'opened') {
    void track(ANALYTICS_EVENTS.ASK_NUVRA_CITATION_OPENED, {
      feature: 'ask_nuvra',
      citation_kind: 'inline',
    });
    return;
  }
  showAlert(
    t('assistant.sources.failed', 'Unable to open source'),
    t('assistant.link.failed', 'This verified link could not be opened on this device.'),
  );
}
