import { PredictionErrorFallback } from '@/shell/failures/PredictionErrorFallback';

export { SportsDetailLayout as default } from '@/shell/routes/predictionStack';
export { PredictionErrorFallback as ErrorBoundary };

export const unstable_settings = { screenErrorBoundary: PredictionErrorFallback };
