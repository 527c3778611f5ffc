import { render, screen } from '@testing-library/react';
import { getLogoSize, type LogoSize, NuvraLogo } from './NuvraLogo';

describe('NuvraLogo', () => {
  it.each<[LogoSize, number, number]>([
    ['md', 80, (80 * 28) / 74],
    ['lg', (58 * 74) / 32, 28 * (58 / 32)],
    ['xl', 185, 70],
    [74, 74, 28],
  ])('fits its lockup into the box "%s"', (size, width, wordHeight) => {
    render(<NuvraLogo size={size} />);
    const logo = screen.getByRole('img', { name: 'Nuvra' });
    const drawings = [...logo.querySelectorAll('svg')];
    const widths = drawings.map((drawing) => Number(drawing.getAttribute('width')));
    expect(widths.reduce((sum, each) => sum + each, 0)).toBeCloseTo(width);
    expect(Number(drawings[0]?.getAttribute('height'))).toBeCloseTo(wordHeight);
    expect(logo).toHaveStyle({ width: `${getLogoSize(size).width}px` });
  });

  it('takes the colours of the ground it is told', () => {
    render(<NuvraLogo theme="dark" />);
    const [word, mark] = screen.getByTestId('nuvra-logo').querySelectorAll('path');
    expect(word).toHaveAttribute('stroke', '#FAFAFA');
    expect(mark).toHaveAttribute('stroke', '#A6FF2A');
  });
});
