import { GoogleSignin, isErrorWithCode, statusCodes } from '@react-native-google-signin/google-signin';
import { AppleAuthenticationScope, signInAsync } from 'expo-apple-authentication';
import { Platform } from 'react-native';
import { isRecord } from '@/core/records';
import type { SocialProvider } from '@/core/session/authService';

type GoogleAnswer = { type: 'success'; idToken: string | null } | { type: 'cancelled' };
/** Why Google gave no account: the person left it, or the phone lacks what it needs. */
type GoogleObstacle = 'dismissed' | 'play_services';

/** Apple's sign-in belongs to its own phones. Google gives nobody's account to an app that it doesn't know. */
export const SOCIAL_PROVIDERS: readonly SocialProvider[] = [
  ...(Platform.OS === 'ios' ? ['apple' as const] : []),
  ...(process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID ? ['google' as const] : []),
];

let isConfigured = false;

/** Tells Google which app is asking; once is enough. */
export function configureGoogle(): void {
  if (isConfigured) return;
  isConfigured = true;
  GoogleSignin.configure({
    webClientId: process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID,
    iosClientId: process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID,
    offlineAccess: false,
  });
}

/** Opens Google's account picker. */
export async function askGoogle(): Promise<GoogleAnswer> {
  await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true });
  // Google remembers the last account and would open a session for it again, without asking who is there.
  await GoogleSignin.signOut().catch(() => undefined);
  const answer = await GoogleSignin.signIn();
  return answer.type === 'success'
    ? { type: 'success', idToken: answer.data.idToken }
    : { type: 'cancelled' };
}

export function readGoogleObstacle(error: unknown): GoogleObstacle | null {
  if (!isErrorWithCode(error)) return null;
  if (error.code === statusCodes.PLAY_SERVICES_NOT_AVAILABLE) return 'play_services';
  const isDismissed = error.code === statusCodes.SIGN_IN_CANCELLED || error.code === statusCodes.IN_PROGRESS;
  return isDismissed ? 'dismissed' : null;
}

/** Opens Apple's sign-in and gives the identity token, if there is one. */
export async function askApple(): Promise<string | null> {
  const { identityToken } = await signInAsync({
    requestedScopes: [AppleAuthenticationScope.EMAIL, AppleAuthenticationScope.FULL_NAME],
  });
  return identityToken;
}

export const isAppleDismissal = (error: unknown): boolean =>
  isRecord(error) && (error.code === 'ERR_REQUEST_CANCELED' || error.code === 'ERR_CANCELED');
