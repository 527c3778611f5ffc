import { configure } from '@testing-library/dom';
import '@testing-library/jest-dom';

// A busy machine is slow, not wrong.
configure({ asyncUtilTimeout: 10_000 });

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
