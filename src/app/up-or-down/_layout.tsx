import { PredictionErrorFallback } from '@/shell/failures/PredictionErrorFallback';

export { UpOrDownDetailLayout as default } from '@/shell/routes/predictionStack';
export { PredictionErrorFallback as ErrorBoundary };

export const unstable_settings = { screenErrorBoundary: PredictionErrorFallback };
