import { useRef } from 'react';
import type { ScrollViewInstance } from 'react-native';
import { InlineSheet } from '@/frame/sheets/InlineSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useTranslation } from '@/ui/language';
import { SignalsFilterSheet } from './SignalsFilterSheet';
import type { SignalsFilterInput } from './useSignalsFilter';

interface SignalsFilterPanelProps extends SignalsFilterInput {
  open: boolean;
  onClose: () => void;
}

/** The filter as a native sheet of the screen that has the list. Each opening starts from what is applied. */
export function SignalsFilterPanel({ open, ...filter }: SignalsFilterPanelProps) {
  const { t } = useTranslation();
  const scrollable = useRef<ScrollViewInstance>(null);
  return (
    <InlineSheet
      name={SHEET_IDS.SIGNALS_FILTER}
      title={t('sheets.signalsFilter.title', 'Filters')}
      open={open}
      onClose={filter.onClose}
      scrollRef={scrollable}
    >
      <SignalsFilterSheet {...filter} scrollRef={scrollable} />
    </InlineSheet>
  );
}
