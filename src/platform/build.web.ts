import Constants from 'expo-constants';

/** What this installed build says about itself. */
export const build = {
  version: Constants.expoConfig?.version ?? null,
  androidVersionCode: Constants.expoConfig?.android?.versionCode,
  ownership: Constants.appOwnership,
  /** The channel that updates over the air come from; a page is simply loaded anew. */
  updateChannel: null as string | null,
  /** Names the code that runs: a page is published anew without another version. Its script is named by its content. */
  codeId: document.querySelector<HTMLScriptElement>('script[src*="/index-"]')?.src ?? null,
};
