import { SeasonHubScreen } from './SeasonHubScreen';

/** The season at its own address. */
export const AirdropScreen = () => <SeasonHubScreen showBackButton />;
