// Mends packages right after they are installed. Fails when a package no longer looks as the mend expects.
import { readFileSync, writeFileSync } from 'node:fs';

/** Each change is a pair: what the file says, and what it shall say. */
function mend(path, changes) {
  const text = readFileSync(path, 'utf8');
  let mended = text;
  for (const [before, after] of changes) {
    if (mended.includes(after)) continue;
    if (!mended.includes(before)) throw new Error(`${path} has changed: see whether it still needs its mend`);
    mended = mended.replace(before, () => after);
  }
  if (mended !== text) writeFileSync(path, mended);
}

const STYLES = 'node_modules/react-native-unistyles';

/**
 * The style library's hook listens for changes only once its component has been drawn. A theme that changes in between
 * would pass it by, so it looks once more when it begins to listen.
 */
const HOOK = 'core/useProxifiedUnistyles/useProxifiedUnistyles';
for (const file of [`src/${HOOK}.ts`, `lib/module/${HOOK}.js`, `lib/commonjs/${HOOK}.js`]) {
  const path = `${STYLES}/${file}`;
  const text = readFileSync(path, 'utf8');
  const [theme] = text.match(/[\w.]+getTheme\(scopedTheme\)/) ?? [];
  const mend = `reinitListener(); setTheme(${theme});`;
  if (text.includes(mend)) continue;
  const mended = text.replace(/reinitListener\(\);?(?=\s*\}, \[proxifiedTheme)/, mend);
  if (!theme || mended === text) throw new Error(`${path} has changed: see whether it still needs its mend`);
  writeFileSync(path, mended);
}

/**
 * In a browser, sheets measure themselves by a hidden copy of their content. Without the copy's test ids, a test finds
 * each part of a sheet once, as on the phone.
 */
mend('node_modules/@lodev09/react-native-true-sheet/lib/module/web/layout.js', [
  [
    'const clone = content.cloneNode(true);',
    `const clone = content.cloneNode(true);
  for (const part of clone.querySelectorAll('[data-testid]')) part.removeAttribute('data-testid');`,
  ],
]);

/**
 * A change of the theme reaches only the styles that the library's Babel plugin has marked. The plugin looks for the
 * theme within the returned object, and misses a colour that was taken out of it before the `return`. So in a stylesheet
 * with lines of its own every style is marked, and a style may be any expression.
 */
mend(`${STYLES}/plugin/index.js`, [
  [
    'const detectedDependencies = getStylesDependenciesFromFunction(funcPath);',
    `const detectedDependencies = getStylesDependenciesFromFunction(funcPath);
          const lines = t6.isBlockStatement(arg.body) ? arg.body.body : [];
          const sheet = lines.find((line) => t6.isReturnStatement(line))?.argument;
          for (const { key } of sheet?.properties ?? []) {
            (detectedDependencies[getStyleKeyName(key)] ??= []).push("theme", "screen");
          }`,
  ],
  [
    'if (t4.isMemberExpression(unistyle.value)) {',
    'if (!t4.isObjectExpression(unistyle.value) && !t4.isFunction(unistyle.value)) {',
  ],
]);

/**
 * The React Compiler keeps a component's styles from before the change. What is drawn with them later gets the old
 * colours, so each style is worked out anew when it is drawn, once for every change.
 */
mend(`${STYLES}/src/core/createUnistylesElement.native.tsx`, [
  ['import { UnistylesShadowRegistry }', 'import { StyleSheet, UnistylesShadowRegistry }'],
  ['{...props}', '{...withFreshStyle(props)}'],
  [
    'export const createUnistylesElement =',
    `// After a change of the theme, \`sheet.probe\` is another object. The library's listeners are told only later.
let sheet, lastProbe;
let changes = 0;
const renewed = new WeakMap();

const renew = (style) => {
  if (!style) return style;
  if (Array.isArray(style)) return style.map(renew);
  const origin = Object.keys(style).find((key) => key.startsWith('unistyles_'));
  if (!origin) return style;
  if (renewed.get(style)?.changes !== changes) {
    renewed.set(style, { changes, style: { ...style[origin].uni__getStyles(), [origin]: style[origin] } });
  }
  return renewed.get(style).style;
};

const withFreshStyle = (props) => {
  sheet ??= StyleSheet.create((theme) => ({ probe: { opacity: theme ? 1 : 0 } }));
  if (lastProbe && lastProbe !== sheet.probe) changes += 1;
  lastProbe = sheet.probe;
  return changes && props.style ? { ...props, style: renew(props.style) } : props;
};

export const createUnistylesElement =`,
  ],
]);

/**
 * React Native has made the touch margin of its views a property. The menu still sets it by a method. It also waits for a long
 * press where none is wanted, and so would take a slow press for nothing.
 */
const MENU = 'node_modules/@react-native-menu/menu/android/src/main/java/com/reactnativemenu';
mend(`${MENU}/MenuView.kt`, [
  [
    'override fun setHitSlopRect(rect: Rect?) {',
    `override var hitSlopRect: Rect?
    get() = super.hitSlopRect
    set(rect) {`,
  ],
  ['super.setHitSlopRect(rect)', 'super.hitSlopRect = rect'],
  [
    `        return true
      }
    })
`,
    `        return true
      }
    })
    mGestureDetector.setIsLongpressEnabled(false)
`,
  ],
  [
    'mIsOnLongPress = isLongPress',
    `mIsOnLongPress = isLongPress
    mGestureDetector.setIsLongpressEnabled(isLongPress)`,
  ],
]);
mend(`${MENU}/MenuViewManagerBase.kt`, [
  ['view.setHitSlopRect(null)', 'view.hitSlopRect = null'],
  ['view.setHitSlopRect(', 'view.hitSlopRect = ('],
]);

/** React Native takes the arguments of a command only as a list. Without one the app closes when a menu is opened from code. */
mend('node_modules/@react-native-menu/menu/src/UIMenuView.android.tsx', [
  ['dispatchViewManagerCommand(node, command, undefined)', 'dispatchViewManagerCommand(node, command, [])'],
]);

/**
 * Android tells a receiver that was registered while running only of what is addressed to the app, not to a class of it.
 * Without this, whatever was shared would pass for a closed dialog.
 */
mend('node_modules/react-native-share/android/src/main/java/cl/json/social/TargetChosenReceiver.java', [
  [
    `        intent.setPackage(reactContext.getPackageName());
        intent.setClass(reactContext.getApplicationContext(), TargetChosenReceiver.class);
`,
    `        intent.setPackage(reactContext.getPackageName());
        // The receiver is not in the manifest, so no class is named.
`,
  ],
]);

const WEB_VIEW = 'node_modules/react-native-webview';
const WEB_VIEW_CODE = 'com/reactnativecommunity/webview';

/**
 * A page can only have an identity card photographed once the app may use the camera, which the web view never asks for: its
 * file fields do nothing, and go on doing nothing. So it asks, and offers the phone's pictures to whoever refuses.
 *
 * Its pages' cookies and storage belong to a person, and nothing in JavaScript can clear them. `clearData` does.
 */
mend(`${WEB_VIEW}/android/src/main/java/${WEB_VIEW_CODE}/RNCWebViewModuleImpl.java`, [
  [
    `    public boolean startPhotoPickerIntent(final String[] acceptTypes, final boolean allowMultiple, final ValueCallback<Uri[]> callback, final boolean isCaptureEnabled) {
        mFilePathCallback = callback;`,
    `    public boolean startPhotoPickerIntent(final String[] acceptTypes, final boolean allowMultiple, final ValueCallback<Uri[]> callback, final boolean isCaptureEnabled) {
        if (!needsCameraPermission() || !(acceptsImages(acceptTypes) || acceptsVideo(acceptTypes))) {
            return openPicker(acceptTypes, allowMultiple, callback, isCaptureEnabled);
        }
        getPermissionAwareActivity().requestPermissions(new String[]{Manifest.permission.CAMERA}, PICKER, (requestCode, permissions, results) -> {
            openPicker(acceptTypes, allowMultiple, callback, isCaptureEnabled);
            return true;
        });
        return true;
    }

    public void clearData() {
        com.facebook.react.bridge.UiThreadUtil.runOnUiThread(() -> {
            android.webkit.CookieManager.getInstance().removeAllCookies(null);
            android.webkit.CookieManager.getInstance().flush();
            android.webkit.WebStorage.getInstance().deleteAllData();
        });
    }

    private boolean openPicker(final String[] acceptTypes, final boolean allowMultiple, final ValueCallback<Uri[]> callback, final boolean isCaptureEnabled) {
        mFilePathCallback = callback;`,
  ],
  ['if (isCaptureEnabled) {', 'if (isCaptureEnabled && photoIntent != null) {'],
]);
mend(`${WEB_VIEW}/android/src/newarch/${WEB_VIEW_CODE}/RNCWebViewModule.java`, [
  [
    '    public boolean startPhotoPickerIntent(',
    `    @Override
    public void clearData() {
        mRNCWebViewModuleImpl.clearData();
    }

    public boolean startPhotoPickerIntent(`,
  ],
]);
mend(`${WEB_VIEW}/apple/RNCWebViewModule.mm`, [
  ['#import "RNCWebViewModule.h"', '#import "RNCWebViewModule.h"\n\n#import <WebKit/WebKit.h>'],
  [
    'RCT_EXPORT_METHOD(shouldStartLoadWithLockIdentifier:',
    `RCT_EXPORT_METHOD(clearData)
{
    dispatch_async(dispatch_get_main_queue(), ^{
        [[WKWebsiteDataStore defaultDataStore] removeDataOfTypes:[WKWebsiteDataStore allWebsiteDataTypes]
                                                   modifiedSince:[NSDate distantPast]
                                               completionHandler:^{}];
    });
}

RCT_EXPORT_METHOD(shouldStartLoadWithLockIdentifier:`,
  ],
]);
mend(`${WEB_VIEW}/src/NativeRNCWebViewModule.ts`, [
  ['  shouldStartLoadWithLockIdentifier(', '  clearData(): void;\n  shouldStartLoadWithLockIdentifier('],
]);

const LEAVING_VIEWS = 'node_modules/react-native-reanimated';

/**
 * In a browser, the copy of a view that fades out moves up when what it stands in leaves, too, and once more when that fades
 * out itself. Its end would then look for it in the wrong place, and throw.
 */
for (const file of [
  'src/layoutReanimation/web/domUtils.ts',
  'lib/module/layoutReanimation/web/domUtils.js',
]) {
  mend(`${LEAVING_VIEWS}/${file}`, [['parent.removeChild(child);', 'child.remove();']]);
}
