import { expect, test } from 'vitest';
import { type AuditCheck, auditRequiredDelta } from '../diagnostics/auditChecks.ts';
import { V1_MUTATIONS } from '../serverLink/changes.ts';
import { auditingCommit } from './replyAudits.ts';

test.each([
  ['PASS', 'an answer takes its price', 1000, 603],
  ['PASS', 'a late one tells what the save has had since', 603, 603],
  ['FAIL', 'an answer leaves the save as it was', 1000, 1000],
])('%s when %s', (verdict, _when, before, after) => {
  let balance = before;
  const found: AuditCheck[] = [];
  const wlAudit = {
    auditSnapshot: () => ({ user: { balance } }),
    recordAuditEvent: (...[, , , , checks]: [string, unknown, unknown, unknown, readonly AuditCheck[]]) => {
      found.push(...checks);
      return 'OBSERVE' as const;
    },
  };
  const commit = auditingCommit(wlAudit, () => {
    balance = after;
    return undefined;
  });
  commit(V1_MUTATIONS.maintenanceStart, {}, { session: { cost: 397 }, economy: { balance: 603 } });
  expect(found).toContainEqual(expect.objectContaining({ field: 'balance', verdict }));
});

test.each([
  ['PASS', 20.1 + 0.1],
  ['FAIL', 20.3],
])('%s when a reputation of 20.1 that should gain a tenth is %d', (verdict, reputation) => {
  const at = (value: number) => ({ user: { reputation: value } });
  expect(auditRequiredDelta(at(20.1), at(reputation), 'reputation', 0.1, ({ user }) => user?.reputation)).toMatchObject({
    verdict,
  });
});
