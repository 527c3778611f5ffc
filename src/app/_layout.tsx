import { ScreenFailure } from '@/shell/failures/ScreenFailure';

export { AppFailure as ErrorBoundary } from '@/shell/failures/AppFailure';
export { RootLayout as default } from '@/shell/RootLayout';

/** Every route below gets a boundary of its own, in nested layouts too. */
export const unstable_settings = { screenErrorBoundary: ScreenFailure };
