import { readText } from '@/ui/text/readText';
import { Text, type TextProps } from '@/ui/text/Text';
import { useSpokenAlert } from './spokenAlert';

/** A text that is said aloud as soon as it appears, such as an error under a form. */
export function AlertText({ children, ...props }: TextProps) {
  const alert = useSpokenAlert(readText(children));
  return (
    <Text {...props} {...alert}>
      {children}
    </Text>
  );
}
