import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { MoneyForm, MoneyFormText } from '@/ui/inputs/MoneyForm';
import { NumberKeyboard, type NumberKeyboardProps } from '@/ui/keyboard/NumberKeyboard';
import { useResponsiveLayout } from '@/ui/layout/responsiveLayout';
import { AmountPresets, type TransferAmountPreset } from './AmountPresets';
import { RoutePanel, type TransferEndpoint, type TransferRoutePanel } from './RoutePanel';
import { TransferHeader, type TransferHeaderProps } from './TransferPieces';

export type { TransferAmountPreset, TransferEndpoint, TransferRoutePanel };

/** The keyboard under the panels, and the quick amounts that come and go with it. */
interface TransferKeypad
  extends Pick<
    NumberKeyboardProps,
    'value' | 'onKeyPress' | 'onDelete' | 'onChange' | 'disabled' | 'allowsDecimals'
  > {
  visible: boolean;
  presets?: readonly TransferAmountPreset[];
  /** With it, the keyboard can be put away. */
  onDismiss?: () => void;
}

export interface TransferActionModalProps extends TransferHeaderProps, Pick<SheetControls, 'scrollRef'> {
  source: TransferRoutePanel;
  destination: TransferRoutePanel;
  /** Whose amount is being edited. */
  focusedPanel: TransferEndpoint;
  onFocusPanel: (panel: TransferEndpoint) => void;
  keypad: TransferKeypad;
  /** Six hexadecimal digits; the theme's primary colour unless said otherwise. */
  accentColor?: string;
  /** Between the panels and the keyboard: the quote, notices. */
  children?: ReactNode;
  /** The button or the slide that goes on, under an error that must stay in sight. */
  action?: ReactNode;
  testID?: string;
}

/**
 * Where a transfer is set up: what leaves one place, and what arrives at another. It fills its container and owns no
 * amount: it shows what it is given, and reports presses.
 */
export function TransferActionModal({
  source,
  destination,
  focusedPanel,
  onFocusPanel,
  keypad: { visible, presets = [], ...keys },
  accentColor,
  children,
  action,
  testID = 'transfer',
  scrollRef,
  ...header
}: TransferActionModalProps) {
  const { colors } = useUnistyles().theme;
  const { isCompact } = useResponsiveLayout();
  const accent = accentColor ?? colors.primary;
  const panel = (endpoint: TransferEndpoint) => ({
    endpoint,
    isFocused: focusedPanel === endpoint,
    onFocus: () => onFocusPanel(endpoint),
    accentColor: accent,
    isCompact,
  });
  return (
    <MoneyForm style={styles.root} testID={testID}>
      <TransferHeader {...header} />
      <MoneyFormText
        scrollRef={scrollRef}
        style={styles.scroll}
        contentContainerStyle={[styles.content, isCompact && styles.compactContent]}
      >
        <RoutePanel {...panel('source')} panel={source}>
          {visible && presets.length > 0 && <AmountPresets presets={presets} accentColor={accent} />}
        </RoutePanel>
        <RoutePanel {...panel('destination')} panel={destination} />
        {children}
      </MoneyFormText>
      {visible && <NumberKeyboard {...keys} showDismissControl={keys.onDismiss !== undefined} />}
      {action ? <View style={styles.action}>{action}</View> : null}
    </MoneyForm>
  );
}

const styles = StyleSheet.create((theme) => ({
  // As tall as its content in a sheet that is; no taller than its container in any.
  root: { flexGrow: 1, flexShrink: 1, minHeight: 0 },
  scroll: { flexGrow: 1, flexShrink: 1 },
  content: {
    flexGrow: 1,
    gap: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
    paddingVertical: theme.spacing.md,
  },
  compactContent: { gap: theme.spacing.sm, paddingVertical: theme.spacing.sm },
  action: {
    gap: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
    paddingTop: theme.spacing.sm,
    paddingBottom: theme.spacing.md,
  },
}));
