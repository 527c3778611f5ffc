import { type SmoothHeaderAction, SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { useTranslation } from '@/ui/language';

interface AskHeaderProps {
  onClose: () => void;
  actions?: readonly SmoothHeaderAction[];
}

export function AskHeader({ onClose, actions }: AskHeaderProps) {
  const { t } = useTranslation();
  return (
    <SmoothScreenHeader
      title="Ask Nuvra"
      titleAlign="left"
      backButton={{ onPress: onClose, accessibilityLabel: t('assistant.header.close', 'Close Ask Nuvra') }}
      actions={actions}
      testID="ask-nuvra.header"
    />
  );
}
