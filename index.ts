import '@/platform/engine';
// The system runs background tasks without any screen.
import '@/platform/backgroundUpdates';
// The themes must exist before any stylesheet is evaluated, so they load before the router.
import '@/ui/theme/unistyles';
import 'expo-router/entry';
