// The test renderer takes any element and measures none. This makes it more like the phone's.
const { dirname } = require('node:path');

const reconciler = require.resolve('react-reconciler', {
  paths: [dirname(require.resolve('test-renderer'))],
});
const layout = { x: 0, y: 0, width: 400, height: 100 };

jest.doMock(
  reconciler,
  () => (host) =>
    jest.requireActual(reconciler)({
      ...host,
      createInstance(type, ...rest) {
        if (/^[a-z]/.test(type))
          throw new Error(`<${type}> is an element of the browser: the phone has no such view`);
        return host.createInstance(type, ...rest);
      },
      // Some things are only drawn once their room is known. Every view that asks is told the same size.
      finalizeInitialChildren: (_view, _type, props) => Boolean(props.onLayout),
      commitMount(view) {
        setTimeout(() => view.props.onLayout?.({ nativeEvent: { layout }, persist() {} }));
      },
    }),
);
