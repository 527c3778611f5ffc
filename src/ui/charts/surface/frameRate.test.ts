/** What the browser calls its renderer, or null where it gives no canvas for WebGL. */
function openBrowser(renderer: string | null): typeof import('./frameRate') {
  const gl = {
    getExtension: () => ({ UNMASKED_RENDERER_WEBGL: 1, loseContext: () => undefined }),
    getParameter: () => renderer,
  };
  const getContext = (() => renderer && gl) as unknown as HTMLCanvasElement['getContext'];
  jest.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(getContext);
  jest.resetModules();
  return require('./frameRate');
}

beforeEach(() => Object.assign(globalThis, { WebGLRenderingContext: class {} }));
afterEach(() => Reflect.deleteProperty(globalThis, 'WebGLRenderingContext'));

test.each([
  ['Apple GPU', true],
  ['llvmpipe (LLVM 15.0.6, 256 bits)', false],
  [null, false],
])('a browser whose renderer is %j draws every frame: %s', (renderer, isSmooth) => {
  expect(openBrowser(renderer).getLeastStepSeconds() === 0).toBe(isSmooth);
});
