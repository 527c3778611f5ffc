import { darkTheme, lightTheme } from '@/ui/theme/theme';
import { type FontFamily, type FontWeight, getFontFamily, getTextColor, type TextColor } from './typography';

describe('typography', () => {
  it.each([
    [undefined, undefined, undefined, 'Deved-Regular'],
    ['bevietnam', 'semiBold', false, 'BeVietnamPro-SemiBold'],
    ['deved', 'black', false, 'Deved-Regular'],
    ['comic', 'bold', false, 'Deved-Bold'],
    ['deved', 'bold', true, 'Deved-Italic'],
  ])('%s %s (italic: %s) is %s', (family, weight, italic, face) => {
    expect(getFontFamily(family as FontFamily, weight as FontWeight, italic)).toBe(face);
  });

  it('falls back to the primary colour for an unknown role', () => {
    expect(getTextColor('danger' as TextColor, darkTheme)).toBe('#FAFAFA');
    expect(getTextColor('inherit', lightTheme)).toBe('inherit');
  });
});
