import { Text, type TextVariant } from '@/ui/text/Text';
import type { TextColor } from '@/ui/text/typography';
import { Specimen } from '../Specimen';

const figures: readonly TextVariant[] = ['balanceMega', 'balanceBig', 'balance', 'balanceSmall'];
const words: readonly TextVariant[] = [
  'display',
  'title',
  'heading',
  'h1',
  'h2',
  'h3',
  'subtitle',
  'bodyLarge',
  'body',
  'bodySmall',
  'caption',
  'overline',
  'button',
  'link',
  'small',
];
const colors: readonly TextColor[] = ['primary', 'secondary', 'tertiary', 'success', 'warning', 'error'];

export function TypePieces() {
  return (
    <>
      <Specimen name="Figures">
        {figures.map((variant) => (
          <Text key={variant} variant={variant}>
            $1,204.11
          </Text>
        ))}
      </Specimen>
      <Specimen name="Words">
        {words.map((variant) => (
          <Text key={variant} variant={variant}>
            {variant} Who wins the cup?
          </Text>
        ))}
      </Specimen>
      <Specimen name="Colours by role" inline>
        {colors.map((color) => (
          <Text key={color} variant="body" color={color}>
            {color}
          </Text>
        ))}
      </Specimen>
    </>
  );
}
