/** The screen headers. What loads with the app imports the one file that it needs instead. */
export { PredictionHeader } from './prediction/PredictionHeader';
export { predictionHeaderStyleSheet } from './prediction/predictionHeaderStyleSheet';
export { ActionButton } from './section/ActionButton';
export { BackButton } from './section/BackButton';
export {
  DefaultHeader,
  ExploreHeader,
  HeaderSection,
  ModalHeader,
  PortfolioHeader,
  SearchHeader,
  SettingsHeader,
  SwapHeader,
  TokenHeader,
} from './section/HeaderSection';
export { HeaderTitle } from './section/HeaderTitle';
export { headerStyleSheet } from './section/headerStyleSheet';
export { HEADER_VARIANTS, SCREEN_CONFIGS } from './section/headerVariants';
export { SmoothScreenHeader } from './smooth/SmoothScreenHeader';
export { smoothScreenHeaderStyles } from './smooth/smoothScreenHeaderStyles';
