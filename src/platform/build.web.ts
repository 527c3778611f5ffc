import Constants from 'expo-constants';

/** What this installed build says about itself. */
export const build = {
  version: Constants.expoConfig?.version ?? null,
  androidVersionCode: Constants.expoConfig?.android?.versionCode,
  ownership: Constants.appOwnership,
  /** The channel that updates over the air come from; a page is simply loaded anew. */
  updateChannel: null as string | null,
};
