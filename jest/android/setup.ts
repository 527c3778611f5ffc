import './fakes/appState';
import './fakes/network';
import './fakes/packages';
import './fakes/secrets';
import './fakes/views';
import './watch';
// As index.ts begins.
import '@/platform/engine';
import '@/platform/backgroundUpdates';
import '@/ui/theme/unistyles';
