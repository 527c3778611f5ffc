import { createSandbox, type Service } from './sandbox.ts';
import { services } from './services.ts';

/** "/api/v1/funding/cash-outs" belongs to "v1/funding". The assistant has a family within one. */
const familyOf = (path: string) =>
  /^(?:\/api)?\/(v1\/predictions\/assistant|(?:v\d\/)?[^/]*)/.exec(path)?.[1] ?? path;

test('each family of addresses is served from one folder', () => {
  const folders = new Map<string, Set<string>>();
  // The innermost service file on the stack is the one that adds the route.
  const watchRoutes: Service = ({ app: { routes } }) => {
    routes.push = ({ path }) => {
      const folder =
        /sandbox[\\/]services[\\/](\w+)[\\/]/.exec(new Error().stack ?? '')?.[1] ?? 'no service folder';
      folders.set(familyOf(path), new Set(folders.get(familyOf(path))).add(folder));
      return 0;
    };
  };
  createSandbox([watchRoutes, ...services]);

  // Every service may have levers.
  folders.delete('sandbox');
  expect(folders.get('v1/funding')).toEqual(new Set(['funding']));
  expect([...folders].filter(([, from]) => from.size > 1 || from.has('no service folder'))).toEqual([]);
});
