import type { ComboLauncherState } from '@/features/combos/draft/comboLauncher';
import type { ComboTone } from '@/frame/docks/globalDock';
import { t } from '@/ui/language';

/** What a dock says of the combo that is being put together. */
export interface ComboTrayModel {
  label: string;
  action: string;
  tone: ComboTone;
  warning: boolean;
}

export const formatPickCount = (count: number): string =>
  t('dock.combo.picks', { count, defaultValue_one: '{{count}} pick', defaultValue_other: '{{count}} picks' });

export const getPendingComboAction = (): string => t('dock.combo.pendingAction', 'Pending');

export function getComboTrayModel(draft: {
  state: ComboLauncherState;
  pickCount: number;
}): ComboTrayModel | null {
  const { state, pickCount } = draft;
  if (state === 'hidden' || pickCount === 0) return null;
  if (state === 'pending') {
    const label = t('dock.combo.pending', 'Combo pending');
    return { label, action: getPendingComboAction(), tone: 'tertiary', warning: false };
  }
  const label = t('dock.combo.label', 'Combo · {{picks}}', { picks: formatPickCount(pickCount) });
  if (state === 'fix')
    return { label, action: t('dock.combo.fix', 'Fix picks'), tone: 'warning', warning: true };
  const action =
    state === 'continue' ? t('dock.combo.addOne', 'Add 1 more') : t('dock.combo.review', 'Review');
  return { label, action, tone: 'action', warning: false };
}
