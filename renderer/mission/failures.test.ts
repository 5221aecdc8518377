import { expect, test, vi } from 'vitest';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { loadPage, partly } from '../state/testPage.ts';

const noticeOf = (token: string, offerToken = token) => ({
  offerToken,
  missionJson: JSON.stringify({ id: token, token }),
  evidence: { cause: 'CRASH' },
  reputationDelta: -5,
});

const openTab = async (activeToken: string | null, answers: Record<string, () => unknown>) => {
  let push: (event: object) => void = () => undefined;
  const onDurableGameplayCompleted = (listener: unknown) => {
    push = listener as typeof push;
    return () => undefined;
  };
  const page = await loadPage(null, { ...answers, onDurableGameplayCompleted });
  const { useAuthorityStore } = await import('../state/statusStores.ts');
  const failures = await import('./failures.ts');
  page.useMissionStore.setState({ activeMission: activeToken ? partly<ActiveMission>({ token: activeToken }) : null });
  failures.followMissionFailures();
  useAuthorityStore.setState({ status: partly({ phase: 'READY' }) });
  const shown = () => failures.useMissionFailure.getState().failure?.noticeOfferToken;
  return { ...page, ...failures, shown, push: (notice: object) => push({ kind: 'MISSION_CRASH', notice }) };
};

test.each([
  ['of a mission that is over', null, noticeOf('a'), 'a'],
  ['of the mission that the page still flies, which ends with it', 'a', noticeOf('a'), 'a'],
  ['never over another mission', 'b', noticeOf('a'), undefined],
  ['never under a token that isn’t the mission’s', null, noticeOf('a', 'c'), undefined],
])('a stored notice is shown: %s', async (_rule, active, notice, expected) => {
  const { shown, useMissionStore } = await openTab(active, { missionCrashNotice: () => Promise.resolve(notice) });
  await new Promise((resolve) => setTimeout(resolve));
  expect(shown()).toBe(expected);
  expect(useMissionStore.getState().activeMission?.token).toBe(expected ? undefined : (active ?? undefined));
});

test('a notice that was pushed is newer than the stored one, and goes once its confirmation has arrived', async () => {
  const acknowledgeMissionCrash = vi.fn(() => Promise.resolve());
  acknowledgeMissionCrash.mockRejectedValueOnce(new Error('offline'));
  let answer: (notice: object) => void = () => undefined;
  const missionCrashNotice = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  const { push, shown, confirmFailure } = await openTab(null, { missionCrashNotice, acknowledgeMissionCrash });
  push(noticeOf('new'));
  answer(noticeOf('old'));
  await confirmFailure();
  expect(shown()).toBe('new');
  await confirmFailure();
  expect(shown()).toBeUndefined();
  push(noticeOf('new'));
  expect(shown()).toBeUndefined();
});
