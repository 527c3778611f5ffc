import { Text, type TextProps } from '@/ui/text/Text';
import { textOfNode } from '@/ui/text/textOfNode';
import { useSpokenAlert } from './spokenAlert';

/** A text that is said aloud as soon as it appears, such as an error under a form. */
export function AlertText({ children, ...props }: TextProps) {
  const alert = useSpokenAlert(textOfNode(children));
  return (
    <Text {...props} {...alert}>
      {children}
    </Text>
  );
}
