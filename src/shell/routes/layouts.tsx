import { Slot, Stack } from 'expo-router';

const plain = { headerShown: false } as const;

/** A tab's own stack: what is pushed on it keeps the tab bar. */
function TabStack() {
  return (
    <Stack screenOptions={plain}>
      <Stack.Screen name="index" />
    </Stack>
  );
}

export const PredictionTabLayout = TabStack;
export const SportsTabLayout = TabStack;
export const UpOrDownTabLayout = TabStack;

export function SocialTabLayout() {
  return (
    <Stack screenOptions={plain}>
      <Stack.Screen name="index" />
      <Stack.Screen name="discover" />
    </Stack>
  );
}

export function MarketsStackLayout() {
  return (
    <Stack screenOptions={{ ...plain, animation: 'slide_from_right' }}>
      <Stack.Screen name="index" />
    </Stack>
  );
}

function BareLayout() {
  return <Slot />;
}

export const PortfolioLayout = BareLayout;
export const YouLayout = BareLayout;
