import { digestOf } from '@sandbox/services/social/digestPreferences.ts';
import { findAnswerCosts } from '@test/altered';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { formatBriefDate, splitStoryText } from './briefTexts';
import { DailyBriefArchiveContent } from './DailyBriefArchiveContent';
import { DailyBriefArchiveScreen } from './DailyBriefArchiveScreen';
import { DailyBriefDetailContent } from './DailyBriefDetailContent';
import { DailyBriefDetailScreen } from './DailyBriefDetailScreen';
import { fetchDailyBriefBySlug, fetchPublishedDailyBriefs } from './dailyBriefs';

const SLUG = 'port-halden-picks-a-mayor';
const link = (label: string) => ({ id: label, label, route: '/sports' });

test.each([
  ['Rates rise', [], 'Rates rise'],
  ['Rates rise, rates fall', ['rates', 'Rates', 'gone'], '[Rates] rise, [rates] fall'],
  ['the mayor race', ['mayor race', 'the mayor'], '[the mayor] race'],
  ['Go on', ['Go on', 'on'], '[Go on]'],
])('"%s" with the links %j', (text, labels, shown) => {
  const parts = splitStoryText({ id: '1', text, inlineLinks: labels.map(link) });
  expect(parts.map((part) => (part.link ? `[${part.text}]` : part.text)).join('')).toBe(shown);
});

test('an issue has the same date everywhere', () => {
  expect(formatBriefDate('2026-03-05T23:59:00Z')).toBe('Mar 5');
  expect(formatBriefDate('2026-03-06T00:01:00Z')).toBe('Mar 6');
});

test('a link out of the app is left as text', async () => {
  const { sandbox } = await startTestApp();
  const answer = await (await sandbox.fetch(`http://localhost/api/daily-briefs/${SLUG}`)).json();
  const [story] = answer.data.brief.stories;
  const routes = ['//evil.example', '/\\evil.example', 'https://evil.example', '/sports'];
  story.items[0].inlineLinks = routes.map((route, id) => ({ id: String(id), label: 'a', route }));
  sandbox.faults.add({ kind: 'error', path: `/api/daily-briefs/${SLUG}`, status: 200, body: answer });
  const { stories } = await fetchDailyBriefBySlug(SLUG);
  expect(stories[0]?.items[0]?.inlineLinks.map(({ route }) => route)).toEqual(['/sports']);
});

test('an issue needs only its address and its headline', async () => {
  await startTestApp({ user: 'guest' });
  const inList = await findAnswerCosts(
    () => fetchPublishedDailyBriefs(),
    ({ briefs }) => <DailyBriefArchiveContent briefs={briefs.slice(0, 1)} onSelect={() => undefined} />,
  );
  const needed = ['id', 'slug', 'headline'];
  expect(inList).toEqual({
    all: ['data.briefs'],
    record: [...needed.map((field) => `data.briefs[0].${field}`), 'data.briefs[0].leadMetric.value'],
  });
  const whole = await findAnswerCosts(
    () => fetchDailyBriefBySlug(SLUG),
    (brief) => <DailyBriefDetailContent brief={brief} onActionPress={() => undefined} />,
  );
  expect(whole.all).toEqual(needed.map((field) => `data.brief.${field}`));
});

test('the archive leads to each issue', async () => {
  const { pathname } = await renderApp(<DailyBriefArchiveScreen />, { path: '/news' });
  const row = await screen.findByTestId(`daily-brief.archive.${SLUG}`);
  expect(row.textContent).toMatch(/^02.*3 MIN READ · PUBLISHEDPort Halden picks a mayor/);
  fireEvent.click(row);
  await waitFor(() => expect(pathname()).toBe(`/news/${SLUG}`));
});

test('an unknown issue says so, and leads to the archive', async () => {
  startFastClock();
  const { pathname } = await renderApp(<DailyBriefDetailScreen />, {
    path: '/news/gone',
    route: 'news/[slug]',
  });
  fireEvent.click(await screen.findByText('Open the archive →', {}, { timeout: 20_000 }));
  expect(screen.queryByText('Brief not found')).toBeNull();
  expect(pathname()).toBe('/news');
});

test('an issue that is read to its end counts once', async () => {
  const { sandbox, person } = await startTestApp();
  await renderApp(<DailyBriefDetailScreen />, { path: `/news/${SLUG}`, route: 'news/[slug]' });
  const page = await screen.findByTestId('daily-brief.detail.scroll');
  const sent = jest.spyOn(sandbox, 'fetch');
  const { readBriefs } = digestOf(sandbox, person.id);
  Object.defineProperties(page, {
    scrollHeight: { value: 2000 },
    offsetHeight: { value: 600 },
    clientHeight: { value: 600 },
  });
  const scrollTo = async (top: number) => {
    page.scrollTop = top;
    fireEvent.scroll(page);
    await new Promise((resolve) => setTimeout(resolve, 150));
  };
  await scrollTo(1300);
  expect(readBriefs.size).toBe(0);
  await scrollTo(1390);
  await waitFor(() => expect([...readBriefs]).toEqual([SLUG]));
  await scrollTo(1300);
  await scrollTo(1400);
  const signals = sent.mock.calls.filter(([request]) => (request as Request).url.endsWith('/value-signals'));
  expect(signals).toHaveLength(1);
  // Now they may have one every morning.
  expect(await screen.findByTestId('social.digest.prompt')).toBeTruthy();
});
