import { configure } from '@testing-library/dom';
import '@testing-library/jest-dom';
import { createFakeIndexedDb } from '@/platform/fakeIndexedDb.fixture';
import { guardConsole } from './console';
import './sockets';

guardConsole();

// The bundles carry this package in place of Node's own module, whose bytes are foreign to a browser's.
jest.mock('buffer', () => jest.requireActual('buffer/'));

// `closeApp` has them read again what they have saved, as a start of the app does.
jest.mock('zustand/middleware', () => {
  const middleware = jest.requireActual<typeof import('zustand/middleware')>('zustand/middleware');
  const savedStores: unknown[] = [];
  const persist: typeof middleware.persist = (initial, options) =>
    middleware.persist((set, get, store) => {
      savedStores.push(store);
      return initial(set, get, store);
    }, options);
  return { ...middleware, persist, savedStores };
});

// jsdom has no IndexedDB, where a browser keeps its secrets.
jest.mock('@/platform/browserVault', () => ({
  async openSecretsVault() {
    const items = new Map<string, string>();
    return {
      read: async (name: string) => items.get(name) ?? null,
      write: async (name: string, text: string) => void items.set(name, text),
      remove: async (name: string) => void items.delete(name),
    };
  },
}));

const browserDatabases = createFakeIndexedDb();
globalThis.indexedDB = browserDatabases;
afterEach(() => browserDatabases.empty());

configure({
  // A busy machine is slow, not wrong.
  asyncUtilTimeout: 30_000,
  // A sheet's content stands in the page once more, to be measured.
  defaultIgnore: 'script, style, [data-truesheet-measure] *',
});

// A test without a sandbox is offline. A sandbox of `npm start` may be listening where the app asks.
const { fetch: realFetch } = globalThis;
globalThis.fetch = (input, init) =>
  (input instanceof Request ? input.url : String(input)).startsWith('http://localhost:8787')
    ? Promise.reject(new TypeError('Failed to fetch'))
    : realFetch(input, init);

// The signals here are Node's, for its `fetch`; jsdom's listeners would refuse them.
const { addEventListener } = EventTarget.prototype;
EventTarget.prototype.addEventListener = function (type, listener, options) {
  if (typeof options !== 'object' || !options?.signal)
    return addEventListener.call(this, type, listener, options);
  const { signal, ...others } = options;
  if (signal.aborted) return;
  addEventListener.call(this, type, listener, others);
  signal.addEventListener('abort', () => this.removeEventListener(type, listener, others));
};

// What a browser has and jsdom lacks.
Object.defineProperty(window, 'matchMedia', {
  configurable: true,
  writable: true,
  value: (query: string) => ({
    matches: false,
    media: query,
    onchange: null,
    addEventListener: () => undefined,
    removeEventListener: () => undefined,
    addListener: () => undefined,
    removeListener: () => undefined,
    dispatchEvent: () => false,
  }),
});
Element.prototype.scrollTo = function (to?: ScrollToOptions | number) {
  if (typeof to !== 'object') return;
  this.scrollLeft = to.left ?? this.scrollLeft;
  this.scrollTop = to.top ?? this.scrollTop;
};
class QuietResizeObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}
Object.defineProperty(globalThis, 'ResizeObserver', {
  configurable: true,
  writable: true,
  value: QuietResizeObserver,
});
Element.prototype.getAnimations = () => [];
Object.defineProperty(window.screen, 'orientation', {
  configurable: true,
  value: {
    type: 'portrait-primary',
    angle: 0,
    addEventListener: () => undefined,
    removeEventListener: () => undefined,
  },
});

// Stylesheets need the themes; they load last, when the browser is complete.
require('@/ui/theme/unistyles');
require('./assets');
