import { useTranslation } from '@/ui/language';
import { TextAction, type TextActionProps } from './TextAction';

interface MoreToggleProps extends Omit<TextActionProps, 'label' | 'icon'> {
  isExpanded: boolean;
  /** How many are left out of the short list. */
  hidden: number;
}

/** Opens a list that starts short, and shortens it again. */
export function MoreToggle({ isExpanded, hidden, ...action }: MoreToggleProps) {
  const { t } = useTranslation();
  return (
    <TextAction
      label={
        isExpanded
          ? t('assistant.card.fewer', 'Show fewer')
          : t('assistant.card.more', 'Show {{hidden}} more', { hidden })
      }
      icon={isExpanded ? 'chevron-up' : 'chevron-down'}
      {...action}
    />
  );
}
