/*
 * Answers the `/rewards/...` routes: tasks, claims, daily check-ins, campaigns and a leaderboard.
 * The only state kept here is each person's task statuses, in a map per sandbox; XP is read from
 * and added to the XP ledger, and streaks come from the check-in records. A task goes from open to
 * completed to claimed through two separate posts, and its XP is awarded in the second. Apart from
 * the campaigns, the handlers first resolve the caller with `requireCaller`.
 */
import { backend, bodyOf, needText, notFound, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { awardXp, xpLogsOf, xpOf } from '../../world/people/xpLedger.ts';
import { checkIn, checkInsOf } from '../../world/season/checkIns.ts';

const TASKS = [
  { id: 'first-trade', title: 'Make your first prediction', xp: 100 },
  { id: 'add-funds', title: 'Add funds', xp: 50 },
  { id: 'follow-trader', title: 'Follow a trader', xp: 25 },
];

const CAMPAIGNS = [{ id: 'autumn', title: 'Autumn of predictions', status: 'active', xpMultiplier: 2 }];

/** Other people on the leaderboard. */
const OTHERS = [
  'mira',
  'tomasz',
  'yuki',
  'oluchi',
  'lena',
  'piet',
  'samira',
  'jonas',
  'ines',
  'kofi',
  'noor',
  'elif',
];

interface Rewards {
  tasks: Record<string, 'open' | 'completed' | 'claimed'>;
}

const rewardState = defineState(() => new Map<string, Rewards>());

/**
 * The fresh record is stored before it is returned, so the handlers can change the returned object
 * in place and the next request sees it. Asking for the tasks is enough to create it, with all of
 * them open.
 */
function rewardsOf(sandbox: Sandbox, personId: string): Rewards {
  const known = rewardState(sandbox).get(personId);
  if (known) return known;
  const fresh: Rewards = {
    tasks: Object.fromEntries(TASKS.map(({ id }) => [id, 'open'])),
  };
  rewardState(sandbox).set(personId, fresh);
  return fresh;
}

export function rewards(sandbox: Sandbox): void {
  const taskRecord = (mine: Rewards, task: (typeof TASKS)[number]) => ({
    ...task,
    status: mine.tasks[task.id],
  });
  // An unknown id ends the request here, so the handlers below index `mine.tasks` only by ids from
  // `TASKS`.
  const taskOf = (id: string) => {
    const task = TASKS.find((one) => one.id === id);
    if (!task) throw notFound('This task');
    return task;
  };

  backend(sandbox, (routes) => {
    routes.get('/rewards/user', (c) => {
      const person = requireCaller(sandbox, c);
      const { streak, lastAt: lastCheckIn } = checkInsOf(sandbox, person.id);
      const earned = xpLogsOf(sandbox, person.id);
      return c.json({
        success: true,
        data: { xp: xpOf(sandbox, person.id), streak, lastCheckIn, rewards: earned },
      });
    });
    routes.get('/rewards/availableTasks', (c) => {
      const mine = rewardsOf(sandbox, requireCaller(sandbox, c).id);
      return c.json({ success: true, data: TASKS.map((task) => taskRecord(mine, task)) });
    });
    routes.get('/rewards/campaigns', (c) => c.json({ success: true, data: CAMPAIGNS }));
    routes.post('/rewards/completeTask', async (c) => {
      const mine = rewardsOf(sandbox, requireCaller(sandbox, c).id);
      const task = taskOf(needText(await bodyOf(c), 'taskId'));
      // Only an open task moves on. Completing a claimed task again must leave it claimed, or its
      // XP could be claimed twice.
      if (mine.tasks[task.id] === 'open') mine.tasks[task.id] = 'completed';
      return c.json({ success: true, data: taskRecord(mine, task) });
    });
    routes.post('/rewards/claimTaskReward', async (c) => {
      const person = requireCaller(sandbox, c);
      const mine = rewardsOf(sandbox, person.id);
      const task = taskOf(needText(await bodyOf(c), 'taskId'));
      if (mine.tasks[task.id] === 'open')
        throw new Refusal(409, 'TASK_NOT_COMPLETED', 'Complete this task first.');
      // XP is added only on the step from completed to claimed; a repeated claim answers with the
      // same record and adds nothing. No `await` stands between this check and the write below, so
      // two claims at once cannot both pass it.
      if (mine.tasks[task.id] === 'completed') awardXp(sandbox, person.id, 'task', task.xp, task.title);
      mine.tasks[task.id] = 'claimed';
      return c.json({ success: true, data: taskRecord(mine, task) });
    });
    routes.post('/rewards/checkInDaily', (c) =>
      c.json({ success: true, data: checkIn(sandbox, requireCaller(sandbox, c).id) }),
    );
    // Changes nothing: it finds the entry among the caller's own XP logs, the same ones that
    // `/rewards/user` lists as `rewards`, and returns it.
    routes.post('/rewards/claim', async (c) => {
      const person = requireCaller(sandbox, c);
      const rewardId = needText(await bodyOf(c), 'rewardId');
      const reward = xpLogsOf(sandbox, person.id).find(({ id }) => id === rewardId);
      if (!reward) throw notFound('This reward');
      return c.json({ success: true, data: reward });
    });
    routes.get('/rewards/leaderboard', (c) => {
      const person = requireCaller(sandbox, c);
      const mine = {
        userName: profileOf(sandbox, person).userName || 'You',
        xp: xpOf(sandbox, person.id),
        isMe: true,
      };
      // XP falls by 730 a place: 9400 for the first name, 8670 for the second, 1370 for the
      // twelfth.
      const others = OTHERS.map((userName, place) => ({ userName, xp: 9400 - place * 730, isMe: false }));
      // Ranks are given before the list is cut, so they count everybody. A caller with 9000 XP is
      // second; one with 0 is thirteenth and drops out of the default ten. The caller is put last
      // and the sort is stable, so on equal XP the caller ranks below the other.
      const ranked = [...others, mine]
        .sort((a, b) => b.xp - a.xp)
        .map((row, index) => ({ rank: index + 1, ...row }));
      return c.json({ success: true, data: ranked.slice(0, Number(c.req.query('limit') ?? 10)) });
    });
    routes.post('/rewards/syncClientStreak', async (c) => {
      const { streak, lastAt: lastCheckIn } = checkInsOf(sandbox, requireCaller(sandbox, c).id);
      await bodyOf(c);
      // The backend's own count holds; the device only learns of it.
      return c.json({ success: true, data: { streak, lastCheckIn } });
    });
  });
}
