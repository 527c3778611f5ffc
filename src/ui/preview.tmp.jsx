import '@/ui/theme/unistyles';
import { createRoot } from 'react-dom/client';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AnimatedSplash } from '@/shell/start/AnimatedSplash';
import { Loading } from '@/shell/start/Loading';
import { markAppReady } from '@/shell/start/splashStore';
import { useCriticalAssetsLoaded } from '@/shell/start/useCriticalAssetsLoaded';
import { GalleryScreen } from '@/ui/gallery/GalleryScreen';
import { setAppLanguage } from '@/ui/language';

function Preview() {
  const ready = useCriticalAssetsLoaded();
  const path = location.hash;
  if (path === '#splash')
    return (
      <SafeAreaProvider>
        <AnimatedSplash />
      </SafeAreaProvider>
    );
  if (path === '#loading')
    return (
      <SafeAreaProvider>
        <Loading />
      </SafeAreaProvider>
    );
  return ready ? (
    <SafeAreaProvider>
      <GalleryScreen />
    </SafeAreaProvider>
  ) : null;
}
window.ready = markAppReady;
const root = document.getElementById('root');
if (root) createRoot(root).render(<Preview />);
