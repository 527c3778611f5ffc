import { UnistylesRuntime } from 'react-native-unistyles';

/** By media query, then by class. */
type Rules = Map<string, Map<string, unknown>>;

/** What the browser's style runtime keeps of its stylesheet. */
interface StylesheetState {
  mainMap: Rules;
  mqMap: Rules;
  themesCSS: Map<string, string>;
  styleTag: HTMLStyleElement | null;
  add(className: string, values: unknown): void;
  remove(className: string): void;
  /** Writes the whole stylesheet anew. */
  recreate(): void;
  getStyles(): string;
}

/** Which elements wear which class. */
interface StyleRegistry {
  css?: StylesheetState;
  stylesCounter?: Map<string, Set<HTMLElement>>;
  connect(element: HTMLElement, className: string): void;
  /** Says whether the class is gone for good. */
  remove(element: HTMLElement, className: string): Promise<boolean>;
}

/** Rules that nothing uses any more, before the stylesheet is written anew without them. */
const MOST_LEFTOVERS = 2000;

/**
 * The style runtime writes the whole stylesheet anew for every style it has not met before, and the browser then
 * looks at every element again. Lists that scroll meet new styles all the time, so here each one is added by itself.
 */
export function insertStylesOneByOne(): void {
  const css = findStylesheetState();
  if (!css) return;
  const { add, recreate } = css;
  let leftovers = 0;
  let isWriting = true;
  css.recreate = () => {
    if (!isWriting) return;
    leftovers = 0;
    recreate();
  };
  css.add = (className, values) => {
    isWriting = false;
    try {
      add(className, values);
    } finally {
      isWriting = true;
    }
    if (!insertRules(css, className)) css.recreate();
  };
  css.remove = (className) => {
    for (const rules of [css.mainMap, css.mqMap]) {
      for (const byClass of rules.values()) byClass.delete(className);
    }
    leftovers += 1;
    if (leftovers > MOST_LEFTOVERS) css.recreate();
  };
  // The themes' variables are written with the whole stylesheet only.
  css.recreate();
}

/** Classes that no element wears, before they are taken away. */
const MOST_UNUSED = 500;

/**
 * The style runtime takes a style away with the last element that wears it. Screens and cards that come back would have
 * theirs worked out and inserted again, and a component that is only drawn anew would lose and regain its own.
 */
export function keepStylesForReturn(): void {
  const registry = findRegistry();
  const elements = registry?.stylesCounter;
  if (!registry || !elements) return;
  const { connect, remove } = registry;
  const unused = new Map<string, (isRemoved: boolean | Promise<boolean>) => void>();
  registry.connect = (element, className) => {
    unused.get(className)?.(false);
    unused.delete(className);
    connect(element, className);
  };
  registry.remove = (element, className) => {
    elements.get(className)?.delete(element);
    if (elements.get(className)?.size || unused.has(className)) return Promise.resolve(false);
    return new Promise((resolve) => {
      unused.set(className, resolve);
      if (unused.size <= MOST_UNUSED) return;
      const all = [...unused];
      unused.clear();
      for (const [name, settle] of all) settle(remove(element, name));
    });
  };
}

/**
 * Every component that reads the theme also gets the window's measures, and asking for those makes the browser lay
 * out the page at once. Within one drawing they stay the same.
 */
export function measureWindowOnce(): void {
  const prototype: object = Object.getPrototypeOf(UnistylesRuntime);
  const measure = Object.getOwnPropertyDescriptor(prototype, 'miniRuntime')?.get;
  if (!measure) return;
  let known: unknown;
  Object.defineProperty(UnistylesRuntime, 'miniRuntime', {
    get() {
      if (known === undefined) {
        known = measure.call(UnistylesRuntime);
        queueMicrotask(() => {
          known = undefined;
        });
      }
      return known;
    },
  });
}

function findRegistry(): StyleRegistry | undefined {
  const { services } = UnistylesRuntime as unknown as { services?: { registry?: StyleRegistry } };
  return services?.registry;
}

function findStylesheetState(): StylesheetState | undefined {
  const css = findRegistry()?.css;
  // A release that keeps its rules in another way goes on as it is.
  return css?.mainMap && css.mqMap && css.themesCSS && css.styleTag ? css : undefined;
}

/** False when the browser does not take a rule on its own. */
function insertRules(css: StylesheetState, className: string): boolean {
  const sheet = css.styleTag?.sheet;
  if (!sheet) return false;
  const { mainMap, mqMap, themesCSS } = css;
  const none: Rules = new Map();
  try {
    css.themesCSS = new Map();
    css.mqMap = none;
    for (const [query, byClass] of [...mainMap, ...mqMap]) {
      const values = byClass.get(className);
      if (values === undefined) continue;
      css.mainMap = new Map([[query, new Map([[className, values]])]]);
      sheet.insertRule(css.getStyles(), sheet.cssRules.length);
    }
    return true;
  } catch {
    return false;
  } finally {
    Object.assign(css, { mainMap, mqMap, themesCSS });
  }
}
