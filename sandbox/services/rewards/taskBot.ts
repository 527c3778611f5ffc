/*
 * Serves a page with one button, whose post confirms the review that the `start` query parameter
 * names.
 */
import type { Sandbox } from '../../sandbox.ts';
import { confirmReview } from '../../world/season/missions.ts';

/** The bot that people tell of their reviews. It believes everybody. */
export function taskBot(sandbox: Sandbox): void {
  // The form has no `action`, so it posts back to the page's own address and `start` goes along
  // with it.
  sandbox.app.get('/task-bot', (c) =>
    c.html(`<!doctype html><meta name="viewport" content="width=device-width"><title>Nuvra task bot</title>
<body style="font: 18px system-ui; padding: 24px"><p>Have you reviewed Nuvra?</p>
<form method="post"><button style="font: inherit; padding: 12px 24px">Confirm my review</button></form>`),
  );
  sandbox.app.post('/task-bot', (c) => {
    // `xp_review_abc` yields `abc`; a missing or different `start` yields an empty id.
    const [, verificationId = ''] = /^xp_review_(.+)$/.exec(c.req.query('start') ?? '') ?? [];
    return confirmReview(sandbox, verificationId)
      ? c.text('Thank you! Your XP is on its way. Go back to Nuvra.')
      : c.text('Nobody has submitted this review.', 404);
  });
}
