import type { Question } from './alerts';

const asText = (title: string, message: string) => `${title}\n\n${message}`;

/** The browser's own alert, with one button. */
export function showAlert(title: string, message: string): void {
  window.alert(asText(title, message));
}

/** Asks in the browser's own alert, which names its buttons itself. */
export const confirmRemoval = async ({ title, message }: Question): Promise<boolean> =>
  window.confirm(asText(title, message));

export const confirmAction = confirmRemoval;
