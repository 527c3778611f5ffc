/**
 * For a view that comes with something to tell, such as an error: a screen reader says it without being led there, and only
 * what is urgent interrupts. Without a text nothing is said.
 */
export const useSpokenAlert = (text: string | undefined, isUrgent = true): object =>
  text ? { role: 'alert', 'aria-live': isUrgent ? 'assertive' : 'polite' } : {};
