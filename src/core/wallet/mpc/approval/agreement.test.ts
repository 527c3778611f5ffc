import { type ApprovalMessage, serializeApprovalMessage } from './agreement';

const common = { walletId: 'w-1', id: 'a-1', createdAt: 1_700_000_000_000 };

// The sandbox checks approvals with the same function, so only fixed bytes can show a change in it.
test.each<[ApprovalMessage, string]>([
  [
    { ...common, messageHash: 'q83v', action: 'sign' },
    '{"action":"sign","createdAt":1700000000000,"id":"a-1","messageHash":"q83v","walletId":"w-1"}',
  ],
  [
    { ...common, newApprovalPublicKey: 'Ab+/Cg==', action: 'rotate' },
    '{"action":"rotate","createdAt":1700000000000,"id":"a-1","newApprovalPublicKey":"Ab+/Cg==","walletId":"w-1"}',
  ],
  [
    { ...common, action: 'export' },
    '{"action":"export","createdAt":1700000000000,"id":"a-1","walletId":"w-1"}',
  ],
])('the signed bytes of approval %#', (message, text) => {
  expect([...serializeApprovalMessage(message)]).toEqual([...text].map((letter) => letter.charCodeAt(0)));
});
