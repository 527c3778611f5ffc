import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

describe('gathering the English texts', () => {
  const folder = mkdtempSync(join(tmpdir(), 'texts-'));
  const table = join(folder, 'en.json');
  const gather = () =>
    spawnSync(process.execPath, ['tools/gatherTexts.mjs', folder, table], { encoding: 'utf8' });
  afterAll(() => rmSync(folder, { recursive: true }));

  it('writes one sorted table and refuses a key with two texts', () => {
    writeFileSync(
      join(folder, 'a.tsx'),
      `import { t } from '@/ui/language';
       const label = <B>{t('b.save', 'Save it')}</B>;
       t('a.orders', { count, defaultValue_one: '{{count}} order', defaultValue_other: '{{count}} orders' });
       t('b.long', 'One ' + \`line\`, { name });`,
    );
    // Handed over, as to the rules in core.
    writeFileSync(join(folder, 'c.ts'), `export const title = (t: Translate) => t('c.title', 'From below');`);
    expect(gather()).toMatchObject({ status: 0 });
    expect(Object.entries(JSON.parse(readFileSync(table, 'utf8')))).toEqual([
      ['a.orders_one', '{{count}} order'],
      ['a.orders_other', '{{count}} orders'],
      ['b.long', 'One line'],
      ['b.save', 'Save it'],
      ['c.title', 'From below'],
    ]);

    writeFileSync(join(folder, 'b.ts'), `import { t } from '@/ui/language'; t('b.save', 'Store');`);
    const refused = gather();
    expect(refused.status).toBe(1);
    expect(refused.stderr).toContain('"b.save" has two English texts');
  });
});
