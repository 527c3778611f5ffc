jest.mock('@react-native-google-signin/google-signin', () => {
  const picked = ['ada', 'ben'];
  let remembered: string | undefined;
  // As Google's client on a phone: it asks again only after it was signed out.
  const signIn = async () => {
    remembered ??= picked.shift();
    return { type: 'success', data: { idToken: remembered } };
  };
  const signOut = async () => {
    remembered = undefined;
  };
  return { GoogleSignin: { hasPlayServices: async () => true, signIn, signOut } };
});
jest.mock('expo-apple-authentication', () => ({}));

test('on a phone everybody picks their own Google account, whoever was there before', async () => {
  const { askGoogle }: typeof import('./socialAccounts') = jest.requireActual('./socialAccounts.ts');
  expect(await askGoogle()).toEqual({ type: 'success', idToken: 'ada' });
  expect(await askGoogle()).toEqual({ type: 'success', idToken: 'ben' });
});
