/** Stands in until the boards are written here, so that the app can be bundled. Replace this file. */
export function SocialLeaderboardScreen(_: { active?: boolean }) {
  return null;
}
