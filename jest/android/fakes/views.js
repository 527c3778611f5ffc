// The test renderer takes any element and measures none. This makes it more like the phone's.
const { dirname } = require('node:path');

const reconciler = require.resolve('react-reconciler', {
  paths: [dirname(require.resolve('test-renderer'))],
});
/** Two of them leave room between them on any phone. */
const size = { width: 100, height: 100 };
const layout = { x: 0, y: 0, ...size };
/** The child of a GestureDetector lies in a view of the detector's own, always at its corner. */
const layoutWithoutPlace = {
  ...size,
  get x() {
    throw new Error('A phone tells the child of a GestureDetector no place: measure a View around it');
  },
  get y() {
    return this.x;
  },
};

jest.doMock(
  reconciler,
  () => (host) =>
    jest.requireActual(reconciler)({
      ...host,
      createInstance(type, props, ...rest) {
        if (/^[a-z]/.test(type))
          throw new Error(`<${type}> is an element of the browser: the phone has no such view`);
        if (type === 'ActivityIndicator' && props['aria-label'])
          throw new Error('A phone names a spinner by its accessibilityLabel only');
        if (props.scrollEventThrottle > 16)
          throw new Error(
            'Android would drop scroll events, the last one too: scrollEventThrottle is 16 at most',
          );
        return host.createInstance(type, props, ...rest);
      },
      // Some things are only drawn once their room is known. Every view that asks is told the same size.
      finalizeInitialChildren: (_view, _type, props) => Boolean(props.onLayout),
      commitMount(view) {
        const isHeld = Boolean(view.parent?.props?.handlerTags);
        const nativeEvent = { layout: isHeld ? layoutWithoutPlace : layout };
        setTimeout(() => view.props.onLayout?.({ nativeEvent, persist() {} }));
      },
    }),
);
