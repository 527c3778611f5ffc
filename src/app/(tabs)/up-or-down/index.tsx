export { UpOrDownTabScreen as default } from '@/shell/tabs/PredictionGlobalTabScreen';
