import { openSafeCitationUrl, parseSafeCitationUrl } from './safeLinks';
import { sanitizeAssistantMarkdown } from './sanitizeMarkdown';

test.each([
  ['See ![ chart ](https://a.b/c.png) here', 'See [Image omitted: chart] here'],
  ['![](x)![ ](x)', '[Image omitted][Image omitted]'],
  ['![a](x_(1).png) ![b](\\) y)', '[Image omitted: a] [Image omitted: b]'],
  ['![a](x![b) ![c](y)', '[Image omitted: a] [Image omitted: c]'],
  ['![a](x(y(z)))', '\\![a](x(y(z)))'],
  ['Streaming ![cha', 'Streaming \\![cha'],
  ['![a](https://a.b/c', '\\![a](https://a.b/c'],
  ['![a]\n(x) ![ref][1]', '\\![a]\n(x) \\![ref][1]'],
  ['\\![a] \\\\![a]', '\\![a] \\\\\\![a]'],
  ['<IMG src=\'a>b\' > < img\nsrc="c"> <img>', '[Image omitted] [Image omitted] [Image omitted]'],
  ['<imgx> <img src="open> ![', '<imgx> <img src="open> \\!['],
  ['', ''],
])('%j has no image left', (text, expected) => {
  expect(sanitizeAssistantMarkdown(text)).toBe(expected);
  // Nothing is left over from one answer to the next.
  expect(sanitizeAssistantMarkdown(text)).toBe(expected);
});

test('a long address in an answer neither hangs nor overflows', () => {
  const data = 'a'.repeat(300_000);
  expect(sanitizeAssistantMarkdown(`![a](${data})`)).toBe('[Image omitted: a]');
  expect(sanitizeAssistantMarkdown(`![a](${data}`)).toBe(`\\![a](${data}`);
});

test.each([
  ['HTTPS://News.Example.COM:443/a/../b?q=1', 'https://news.example.com/b?q=1'],
  ['https://172.32.0.1/', 'https://172.32.0.1/'],
  ['https://100.128.0.1/', 'https://100.128.0.1/'],
  ['https://[2001:db8::1]/', 'https://[2001:db8::1]/'],
  ['https://[::ffff:8.8.8.8]/', 'https://[::ffff:808:808]/'],
  [`https://a.example/${'a'.repeat(2030)}`, `https://a.example/${'a'.repeat(2030)}`],
])('%s may be opened', (url, expected) => expect(parseSafeCitationUrl(url)).toBe(expected));

test.each([
  undefined,
  '',
  'news.example.com',
  'http://a.example',
  'javascript:alert(1)',
  'https://me:secret@a.example',
  'https://me@a.example',
  `https://a.example/${'a'.repeat(2031)}`,
  'https://a.exam\tple',
  'https://a.example/\n',
  'https://localhost',
  'https://localhost./',
  'https://printer',
  'https://box.LAN',
  'https://nas.home.arpa',
  'https://10.1.2.3',
  'https://2130706433',
  'https://0x7f.1',
  'https://172.31.255.255',
  'https://100.64.0.1',
  'https://169.254.169.254/latest',
  'https://192.168.0.1.',
  'https://[::]',
  'https://[::1]',
  'https://[fd00::1]',
  'https://[fe80::1]',
  'https://[::ffff:192.168.1.1]',
  'https://[::10.0.0.1]',
])('%j may not be opened', (url) => expect(parseSafeCitationUrl(url)).toBeNull());

test('only the checked form reaches the phone, and its refusals are told apart', async () => {
  const opener = { canOpenURL: jest.fn(async () => true), openURL: jest.fn(async () => undefined) };
  const url = 'https://a.example/';
  expect(await openSafeCitationUrl('https://10.0.0.1', opener)).toEqual({ status: 'invalid' });
  expect(opener.canOpenURL).not.toHaveBeenCalled();
  expect(await openSafeCitationUrl('https://A.example', opener)).toEqual({ status: 'opened', url });
  expect(opener.openURL).toHaveBeenCalledWith(url);
  opener.openURL.mockRejectedValueOnce(new Error('No browser'));
  expect(await openSafeCitationUrl(url, opener)).toEqual({ status: 'failed', url });
  opener.canOpenURL.mockResolvedValueOnce(false);
  expect(await openSafeCitationUrl(url, opener)).toEqual({ status: 'unsupported', url });
});
