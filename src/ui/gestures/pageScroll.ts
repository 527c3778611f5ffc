/** Around the settings of a sideways gesture, so that the page still scrolls under a finger. A phone's does anyway. */
export function lettingPageScroll<Settings>(settings: Settings): Settings {
  return settings;
}
