import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

describe('gathering the English texts', () => {
  const folder = mkdtempSync(join(tmpdir(), 'texts-'));
  const tables = join(folder, 'tables');
  mkdirSync(tables);
  const [table, french] = ['en', 'fr'].map((language) => join(tables, `${language}.json`)) as [
    string,
    string,
  ];
  const gather = (...options: string[]) =>
    spawnSync(process.execPath, ['tools/gatherTexts.mjs', folder, table, ...options], { encoding: 'utf8' });
  const check = () => gather('--check');
  afterAll(() => rmSync(folder, { recursive: true }));

  it('writes one sorted table, and names what other languages lack until it is there', () => {
    writeFileSync(
      join(folder, 'a.tsx'),
      `import { t } from '@/ui/language';
       const label = <B>{t('b.save', 'Save it')}</B>;
       t('a.orders', { count, defaultValue_one: '{{count}} order', defaultValue_other: '{{count}} orders' });
       t('b.long', 'One ' + \`line\`, { name });`,
    );
    // Handed over, as to the rules in core.
    writeFileSync(join(folder, 'c.ts'), `export const title = (t: Translate) => t('c.title', 'From below');`);
    writeFileSync(
      french,
      JSON.stringify({ 'b.save': 'Enregistrer', 'a.orders_one': '1 ordre', gone: 'Parti' }),
    );
    expect(check()).toMatchObject({ status: 1, stderr: expect.stringContaining('a.tsx:2: "b.save" is new') });

    const gathered = gather();
    expect(gathered).toMatchObject({ status: 0 });
    expect(Object.entries(JSON.parse(readFileSync(table, 'utf8')))).toEqual([
      ['a.orders_one', '{{count}} order'],
      ['a.orders_other', '{{count}} orders'],
      ['b.long', 'One line'],
      ['b.save', 'Save it'],
      ['c.title', 'From below'],
    ]);
    // One says no number, and French counts millions in a form of their own.
    const lacking = 'a.orders_one, a.orders_other, a.orders_many, b.long, c.title\n';
    expect(gathered.stdout).toContain(lacking);
    expect(check()).toMatchObject({ status: 1, stderr: expect.stringContaining(lacking) });

    const orders = { 'a.orders_one': '{{count}} ordre', 'a.orders_other': '{{count}} ordres' };
    const translated = { ...orders, 'a.orders_many': '{{count}} d’ordres', 'b.long': 'Une ligne' };
    expect(JSON.parse(readFileSync(french, 'utf8'))).not.toHaveProperty('gone');
    writeFileSync(french, JSON.stringify({ ...translated, 'b.save': 'Enregistrer', 'c.title': 'D’en bas' }));
    expect(check()).toMatchObject({ status: 0, stderr: '' });
  });

  it('refuses a key with two texts, and a text without a key', () => {
    writeFileSync(join(folder, 'b.ts'), `import { t } from '@/ui/language'; t('b.save', 'Store');`);
    writeFileSync(
      join(folder, 'd.tsx'),
      'const bare = <Text>Save\n  all</Text>; const name = <Text>USDC</Text>;',
    );
    const { status, stderr } = gather();
    expect(status).toBe(1);
    expect(stderr).toContain('"b.save" has two English texts');
    expect(stderr).toMatch(/d\.tsx:1: "Save all" has no translation/);
    expect(stderr).not.toContain('USDC');
  });
});
