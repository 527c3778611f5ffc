/** The session, as the rest of the app uses it. */
export { useIsAuthenticated, useSession } from './hooks';
export {
  getAccessToken,
  getSessionGeneration,
  onUnauthorized,
  restore,
  SessionSupersededError,
  type SignInResult,
  signInWithOtp,
  signInWithSocial,
  signOut,
} from './machine';
export { getSessionState, type SessionState, subscribe, useSessionStore } from './state';
