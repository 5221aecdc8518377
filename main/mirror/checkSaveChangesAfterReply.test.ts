/*
 * Checks the audit's verdicts without a real save or server. The first test wraps a fake commit
 * that merely sets a balance, and collects the checks handed to a fake log. The second calls the
 * comparison directly.
 */
import { expect, test } from 'vitest';
import { type AuditCheck, auditRequiredDelta } from '../diagnostics/compareSaveWithExpectedChanges.ts';
import { V1_MUTATIONS } from '../serverLink/changes.ts';
import { createAuditedReplyMirror } from './checkSaveChangesAfterReply.ts';

test.each([
  ['PASS', 'the price is taken from the balance', 1000, 603],
  ['PASS', 'a late answer contains a balance that the save already has', 603, 603],
  ['FAIL', 'the balance stays the same in spite of a price', 1000, 1000],
])(
  "the developers' audit checks whether a payment changes the balance by its price (verdict: %s, case: %s)",
  (verdict, _when, before, after) => {
    let balance = before;
    const found: AuditCheck[] = [];
    const wlAudit = {
      auditSnapshot: () => ({ user: { balance } }),
      recordAuditEvent: (...[, , , , checks]: [string, unknown, unknown, unknown, readonly AuditCheck[]]) => {
        found.push(...checks);
        return 'OBSERVE' as const;
      },
    };
    const commit = createAuditedReplyMirror(wlAudit, () => {
      balance = after;
      return undefined;
    });
    // The price is 397 and the new balance 603, so a start at 1000 must fall by 397. A start at
    // 603 already has the new balance, so the expected change is 0.
    commit(V1_MUTATIONS.maintenanceStart, {}, { session: { cost: 397 }, economy: { balance: 603 } });
    expect(found).toContainEqual(expect.objectContaining({ field: 'balance', verdict }));
  },
);

test.each([
  ['PASS', 20.1 + 0.1],
  ['FAIL', 20.3],
])(
  "the developers' audit ignores rounding errors in a reputation that should be 20.2 (verdict: %s, reputation: %d)",
  (verdict, reputation) => {
    const at = (value: number) => ({ user: { reputation: value } });
    expect(auditRequiredDelta(at(20.1), at(reputation), 'reputation', 0.1, ({ user }) => user?.reputation)).toMatchObject({
      verdict,
    });
  },
);
