import { act, fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { lightTheme } from '@/ui/theme/theme';
import { GlassIconButton } from './GlassIconButton';
import { GlassLens, GlassSurface } from './GlassSurface';

describe('GlassIconButton', () => {
  it.each([
    ['without an action', { onPress: undefined }],
    ['disabled', { disabled: true }],
    ['busy', { loading: true }],
  ])('takes no press %s', async (_state, props) => {
    const onPress = jest.fn();
    await renderSettled(
      <GlassIconButton icon="search" accessibilityLabel="Search" {...{ onPress }} {...props} />,
    );
    const button = screen.getByRole('button', { name: 'Search' });
    fireEvent.click(button);
    expect(onPress).not.toHaveBeenCalled();
    expect(button).toHaveAttribute('aria-disabled', 'true');
    expect(screen.queryByRole('progressbar') !== null).toBe('loading' in props);
  });

  it('reports its press and that it is selected', async () => {
    const onPress = jest.fn();
    await renderSettled(
      <GlassIconButton icon="bookmark" accessibilityLabel="Saved" active onPress={onPress} />,
    );
    const button = screen.getByRole('button', { name: 'Saved' });
    fireEvent.click(button);
    expect(onPress).toHaveBeenCalledTimes(1);
    expect(button).toHaveAttribute('aria-pressed', 'true');
  });

  it.each([
    [10, '9+'],
    [9, '9'],
    [0, '0'],
    ['new', 'new'],
  ])('shows the badge %p as %s', async (badgeLabel, text) => {
    await renderSettled(<GlassIconButton icon="mail" badgeLabel={badgeLabel} />);
    expect(screen.getByText(text)).toBeVisible();
  });
});

describe('glass without the platform’s material', () => {
  const surface = () => screen.getByTestId('surface');
  const matchMedia = window.matchMedia;
  const listeners = new Set<(event: { matches: boolean }) => void>();
  beforeEach(() => {
    window.matchMedia = (query) => ({
      ...matchMedia(query),
      addEventListener: (_name: string, listener: unknown) => {
        listeners.add(listener as (event: { matches: boolean }) => void);
      },
    });
  });
  afterEach(() => {
    window.matchMedia = matchMedia;
    listeners.clear();
  });

  it('is solid, and follows the wish for less transparency', async () => {
    await renderSettled(<GlassSurface testID="surface" fallbackColor="#112233" />);
    expect(surface()).toHaveStyle({ backgroundColor: 'rgb(17, 34, 51)' });
    act(() => {
      for (const listener of listeners) listener({ matches: true });
    });
    expect(surface()).toHaveStyle({ backgroundColor: lightTheme.colors.container });
  });

  it('lets a style win over the solid colour, and a lens is clear', async () => {
    await renderSettled(
      <>
        <GlassSurface testID="surface" style={{ backgroundColor: '#ff0000' }} />
        <GlassLens testID="lens" intensity={50} />
      </>,
    );
    expect(surface()).toHaveStyle({ backgroundColor: 'rgb(255, 0, 0)' });
    expect(screen.getByTestId('lens')).not.toHaveStyle({ backgroundColor: lightTheme.colors.container });
  });
});
