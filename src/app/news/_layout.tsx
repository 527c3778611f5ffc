export { DailyBriefStackLayout as default } from '@/shell/routes/predictionStack';
