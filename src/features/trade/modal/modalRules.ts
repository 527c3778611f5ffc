import type { TextColor } from '@/ui/text/typography';
import type { ThemeColor } from '@/ui/theme/theme';
import type {
  InputActionAmount,
  InputActionControl,
  InputActionControlVariant,
  InputActionTone,
} from './modalConfig';

/** How much room the modal has, and so how it arranges itself. */
export interface ModalLayout {
  placing: boolean;
  /** A low or narrow screen. */
  compact: boolean;
  /** So low that every line counts. */
  low: boolean;
  /** Very large system text: what stands side by side goes one below the other. */
  stacked: boolean;
}

const TONES: Record<InputActionTone, { color: ThemeColor; text: TextColor; icon: string }> = {
  success: { color: 'success', text: 'success', icon: 'checkmark-circle' },
  danger: { color: 'error', text: 'error', icon: 'alert-circle' },
  warning: { color: 'warning', text: 'warning', icon: 'warning' },
  info: { color: 'blue', text: 'link', icon: 'information-circle' },
  neutral: { color: 'secondaryText', text: 'primary', icon: 'information-circle-outline' },
};

export const getTone = (tone: InputActionTone = 'neutral') => TONES[tone] ?? TONES.neutral;

/** `alpha` is two hex digits. Only "#RRGGBB" can take it: any other colour stays as it is. */
export const tint = (color: string, alpha: string): string =>
  /^#[\da-f]{6}$/i.test(color) ? color + alpha : color;

export function getControlVariant({ variant, key, options }: InputActionControl): InputActionControlVariant {
  if (variant) return variant;
  const values = options.map(({ value }) => value.toLowerCase());
  const offers = (...wanted: string[]) => wanted.every((value) => values.includes(value));
  if (key === 'action' || offers('buy', 'sell')) return 'action';
  if (key === 'mode' || key === 'orderType' || offers('market', 'limit')) return 'mode';
  return key === 'side' && offers('yes', 'no') ? 'outcome' : 'pill';
}

/** The order type has its place in the header, and in the placing layout the side too. */
export function placeControls(controls: readonly InputActionControl[], placing: boolean) {
  const orderType = controls.find((control) => getControlVariant(control) === 'mode');
  const side = placing
    ? controls.find((control) => control.key === 'side' || getControlVariant(control) === 'outcome')
    : undefined;
  return { orderType, side, others: controls.filter((control) => control !== orderType && control !== side) };
}

/** What a press on the order-type pill changes to; nothing when there is no choice. */
export function getNextOption({ options, value, disabled }: InputActionControl) {
  const enabled = disabled ? [] : options.filter((option) => !option.disabled);
  if (enabled.length < 2) return undefined;
  return enabled[(enabled.findIndex((option) => option.value === value) + 1) % enabled.length];
}

/** The display writes "≈" itself. */
export function getEstimateText({ estimateValue = '', estimatePrefix = '≈' }: InputActionAmount): string {
  return estimatePrefix === '≈' ? estimateValue.replace(/^~\s*/, '') : estimateValue;
}
