import { decodeMpcToken, readSessionRecord, toRecord } from './record';

const token = (claims: unknown) =>
  `header.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signature`;

test('claims are read from three-part tokens with an object inside, in any language', () => {
  expect(decodeMpcToken(token({ sub: 'ada', name: 'Žofie 🎲?>' }))).toEqual({
    sub: 'ada',
    name: 'Žofie 🎲?>',
  });
  const damaged = [
    undefined,
    null,
    '',
    'two.parts',
    'a..c',
    'a.%%%.c',
    token(null),
    token(7),
    token('text'),
    'a.b.c.d',
  ];
  for (const value of damaged) expect(decodeMpcToken(value)).toBeNull();
});

test.each([
  ['sub before userId', { sub: 'ada', userId: 'ben', sid: 's' }, 'ada'],
  ['userId without sub', { userId: 'ben', sid: 's' }, 'ben'],
  ['the answer’s own user', { sid: 's' }, 'cleo'],
  ['an empty sub is nobody', { sub: '', userId: 'ben', sid: 's' }, undefined],
  ['no session id', { sub: 'ada' }, undefined],
])('a record belongs to: %s', (_, claims, subject) => {
  expect(toRecord(token(claims), 'refresh', 900, { subject: 'cleo' })?.subject).toBe(subject);
});

test('a lifetime that makes no sense is 15 minutes', () => {
  jest.spyOn(Date, 'now').mockReturnValue(1000);
  const access = token({ sub: 'ada', sid: 's', email: 'ada@example.com' });
  for (const expiresIn of [0, -5, undefined, '900']) {
    expect(toRecord(access, undefined, expiresIn)).toEqual({
      version: 1,
      subject: 'ada',
      email: 'ada@example.com',
      sid: 's',
      access,
      refresh: null,
      refreshRequestId: null,
      expiresAt: 901000,
    });
  }
  jest.restoreAllMocks();
});

test('a stored record is taken over field by field, or not at all', () => {
  const good = { version: 1, subject: 'ada', sid: 's', access: 'a', expiresAt: 5 };
  expect(readSessionRecord(JSON.stringify({ ...good, email: 7, refreshRequestId: 'r', more: true }))).toEqual(
    {
      ...good,
      email: '',
      refresh: null,
      refreshRequestId: 'r',
    },
  );
  for (const damage of [{ version: 2 }, { sid: undefined }, { expiresAt: '5' }]) {
    expect(readSessionRecord(JSON.stringify({ ...good, ...damage }))).toBeNull();
  }
  expect(readSessionRecord('{')).toBeNull();
});
