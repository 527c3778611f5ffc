export { SportsTabScreen as default } from '@/shell/tabs/PredictionGlobalTabScreen';
