import { Alert } from 'react-native';

export interface Question {
  title: string;
  message: string;
  confirm: string;
  cancel: string;
}

/** The system's own alert, with one button. */
export function showAlert(title: string, message: string): void {
  Alert.alert(title, message);
}

/** Asks in the system's own alert before something is taken away. Leaving the alert is a no. */
export const confirmRemoval = (question: Question): Promise<boolean> => ask(question, 'destructive');

/** The same for what takes nothing away. */
export const confirmAction = (question: Question): Promise<boolean> => ask(question, 'default');

const ask = (
  { title, message, confirm, cancel }: Question,
  style: 'default' | 'destructive',
): Promise<boolean> =>
  new Promise((resolve) => {
    Alert.alert(
      title,
      message,
      [
        { text: cancel, style: 'cancel', onPress: () => resolve(false) },
        { text: confirm, style, onPress: () => resolve(true) },
      ],
      { cancelable: true, onDismiss: () => resolve(false) },
    );
  });
