export type ImpactStyle = 'light' | 'medium' | 'heavy' | 'soft' | 'rigid';
export type NotificationType = 'success' | 'warning' | 'error';

const impactMs: Record<ImpactStyle, number> = { light: 10, soft: 10, medium: 20, rigid: 20, heavy: 30 };
const notificationMs: Record<NotificationType, number[]> = {
  success: [15, 60, 20],
  warning: [20, 80, 20],
  error: [20, 50, 20, 50, 30],
};

/** A knock, as when something lands or snaps into place. */
export function impact(style: ImpactStyle = 'light'): void {
  vibrate(impactMs[style]);
}

/** The outcome of something the person waited for. */
export function notification(type: NotificationType): void {
  vibrate(notificationMs[type]);
}

/** The tick of a choice that moves on. */
export function selection(): void {
  vibrate(5);
}

function vibrate(pattern: number | number[]): void {
  // Browsers complain when a page vibrates before it was ever touched.
  if (!navigator.userActivation?.hasBeenActive) return;
  navigator.vibrate?.(pattern);
}
