/** Files, and whole folders, whose texts are English in every language. */
const ENGLISH_ON_PURPOSE = [
  // For whoever works on the app.
  'features/developer/',
  'shell/developer/',
  'ui/gallery/',
  'Pieces.tsx',
  // What people agree to, they agree to in its own words.
  'features/guilds/',
  'features/settings/legal/',
  // Whoever chose a language that they can't read finds the way back by this name.
  'features/settings/language/SettingsLanguageScreen.tsx',
  // Pictures that people send to others.
  'features/share/draw/',
  // So far these are offered in English only.
  'features/assets/TokenQuickPick.tsx',
  'features/discovery/FirstPredictionNotice.tsx',
  'features/market/activity/sheet/ActivityTradesTab.tsx',
  'features/onboarding/firstPrediction/',
  'features/settings/wallets/SettingsWalletsScreen.tsx',
  'features/sports/catalog/cards/',
  'features/sports/esports/',
  'shell/updates/ForceUpdateOverlay.tsx',
];

/** Names are the same everywhere, and so is what an address begins with. */
const NAMES = new Set([
  ...['Apple Pay', 'Ask Nuvra', 'Google Pay', 'HL', 'Hyperliquid', 'MoonPay', 'Nuvra', 'Solana', 'USDC'],
  'https://',
]);

export const isEnglishOnPurpose = (file) =>
  ENGLISH_ON_PURPOSE.some((place) => (place.endsWith('/') ? file.startsWith(place) : file.endsWith(place)));

/** Attributes that people read or hear. */
const READ = /^(title|subtitle|label|text|message|description|placeholder|accessibility(Label|Hint))$/;
const TOAST = /^show\w+Toast$/;

/** The text for people that this node of a source file has without a translation, if any. */
export function findBareText(node) {
  const text = readBareText(node)?.trim().replace(/\s+/g, ' ');
  return text && /\p{L}{2}/u.test(text) && !NAMES.has(text) ? text : undefined;
}

function readBareText({ type, name, value, callee, arguments: given }) {
  if (type === 'JSXText') return value;
  if (type === 'JSXAttribute') return READ.test(name.name) ? readString(value) : undefined;
  const isToast = type === 'CallExpression' && (TOAST.test(callee.name) || callee.object?.name === 'toasts');
  return isToast ? readString(given[0]) : undefined;
}

const readString = (node) => (node?.type === 'StringLiteral' ? node.value : undefined);
