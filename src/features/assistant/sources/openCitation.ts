import { ANALYTICS_EVENTS } from '@/core/analytics/events';
import { track } from '@/core/analytics/track';
import type { AssistantCitation } from '@/core/predictions/assistant/assistantRecords';
import { showAlert } from '@/platform/alerts';
import { canOpenLink, openLink } from '@/platform/links';
import { t } from '@/ui/language';
import { openSafeCitationUrl, type SafeCitationOpenResult } from '../answer/safeLinks';

/** Opens an address that the assistant named, if it is a safe one. */
export const openCitationUrl = (url: string | null | undefined): Promise<SafeCitationOpenResult> =>
  openSafeCitationUrl(url, {
    canOpenURL: canOpenLink,
    async openURL(safeUrl) {
      if (!(await openLink(safeUrl))) throw new Error('The device did not open the link');
    },
  });

export async function openCitation({ url, kind }: Pick<AssistantCitation, 'url' | 'kind'>): Promise<void> {
  const { status } = await openCitationUrl(url);
  if (status === 'opened') {
    void track(ANALYTICS_EVENTS.ASK_NUVRA_CITATION_OPENED, { feature: 'ask_nuvra', citation_kind: kind });
    return;
  }
  showAlert(
    t('assistant.sources.failed', 'Unable to open source'),
    status === 'invalid'
      ? t('assistant.sources.invalid', 'This citation does not include a safe public web link.')
      : t(
          'assistant.sources.unsupported',
          'This link could not be opened on this device. Please try again later.',
        ),
  );
}
