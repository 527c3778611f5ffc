export { PredictionBuyInputActionRoute as default } from '@/shell/modals/PredictionBuyInputActionRoute';
