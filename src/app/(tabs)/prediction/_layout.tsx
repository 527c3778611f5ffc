export { PredictionTabLayout as default } from '@/shell/routes/layouts';
