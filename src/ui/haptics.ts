import { type ImpactStyle, impact, type NotificationType, notification, selection } from '@/platform/haptics';

/** One switch for the whole app, on at every launch. */
let isEnabled = true;

export function setHapticsEnabled(enabled: boolean): void {
  isEnabled = enabled;
}

export function isHapticsEnabled(): boolean {
  return isEnabled;
}

const impactOf = (style: ImpactStyle) => () => {
  if (isEnabled) impact(style);
};
const tell = (type: NotificationType) => () => {
  if (isEnabled) notification(type);
};

export const hapticLight = impactOf('light');
export const hapticMedium = impactOf('medium');
export const hapticHeavy = impactOf('heavy');
export const hapticSoft = impactOf('soft');
export const hapticRigid = impactOf('rigid');
export const hapticSuccess = tell('success');
export const hapticWarning = tell('warning');
export const hapticError = tell('error');
export const hapticSelection = () => {
  if (isEnabled) selection();
};

/** Feedback by what happened in the interface. Screens call these. */
export const haptics = {
  /** A plain tap on a control or link. */
  tap: hapticLight,
  /** A changed choice: segments, options, pickers. */
  select: hapticSelection,
  /** A main control or a pressable card. */
  press: hapticMedium,
  toggle: hapticRigid,
  success: hapticSuccess,
  error: hapticError,
  warning: hapticWarning,
  /** Something heavy that falls into place after a swipe. */
  snap: hapticHeavy,
  /** A sheet that comes up, or a choice confirmed inside one. */
  sheet: hapticSoft,
  setEnabled: setHapticsEnabled,
  isEnabled: isHapticsEnabled,
};
