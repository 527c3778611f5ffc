import { t } from '@/ui/language';
import { SEND_STEP, type SendStep } from './sendTypes';

/** The texts that several parts of a send share. Each is read when it is shown, in the language of that moment. */
export const SEND_COPY = {
  stepTitle(step: SendStep): string {
    if (step === SEND_STEP.AMOUNT) return t('send.title.amount', 'Amount');
    return step === SEND_STEP.REVIEW ? t('send.title.review', 'Review') : t('send.title.send', 'Send');
  },
  tokenSelector: {
    get title() {
      return t('send.tokenSelector.title', 'Choose an asset');
    },
  },
  source: {
    get title() {
      return t('send.source.title', 'What do you send?');
    },
    get cash() {
      return t('send.source.cash', 'Arrives as USDC on a network of your choice');
    },
    get token() {
      return t('send.source.token', 'Stays on its own network');
    },
    get tokenTitle() {
      return t('send.source.tokenTitle', 'Crypto from your wallet');
    },
  },
  network: {
    get title() {
      return t('send.network.title', 'Where should it arrive?');
    },
    description: (address: string) =>
      t('send.network.description', 'Ask which of these networks {{address}} uses.', { address }),
    descriptionWithSolana: (recipient: string) =>
      t('send.network.descriptionWithSolana', 'Any of these works: {{recipient}} has an address on each.', {
        recipient,
      }),
    get notFound() {
      return t('send.network.notFound', 'Their wallet may not exist here');
    },
    get warning() {
      return t(
        'send.network.warning',
        'On a network that the recipient doesn’t use, the money can be lost. A send can’t be undone.',
      );
    },
    get recommendedBadge() {
      return t('send.network.recommended', 'Recommended');
    },
  },
  cashResult: {
    pendingSubtitle: (network: string) =>
      t(
        'send.cashResult.pending',
        '{{network}} takes longer than usual. Don’t send it again: the money is on its way.',
        { network },
      ),
  },
} as const;
