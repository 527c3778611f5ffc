import { screen } from '@testing-library/react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { renderSettled } from '@/ui/controls/renderSettled';
import { GalleryScreen } from './GalleryScreen';
import { sections } from './sections';

it('draws every section without a complaint in the console', async () => {
  await renderSettled(
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <GalleryScreen />
    </SafeAreaProvider>,
  );
  for (const { id } of sections) expect(screen.getByTestId(`gallery.${id}`)).not.toBeEmptyDOMElement();
});
