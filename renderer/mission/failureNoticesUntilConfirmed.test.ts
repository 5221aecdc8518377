import { expect, test, vi } from 'vitest';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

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
  const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
  const failures = await import('./failureNoticesUntilConfirmed.ts');
  page.useMissionStore.setState({ activeMission: activeToken ? castPartialObject<ActiveMission>({ token: activeToken }) : null });
  failures.followMissionFailures();
  useAuthorityStore.setState({ status: castPartialObject({ phase: 'READY' }) });
  const shown = () => failures.useMissionFailure.getState().failure?.noticeOfferToken;
  return { ...page, ...failures, shown, push: (notice: object) => push({ kind: 'MISSION_CRASH', notice }) };
};

test.each([
  ['no mission is active', null, noticeOf('a'), 'a'],
  ['the failed mission is still active', 'a', noticeOf('a'), 'a'],
  ['another mission is active', 'b', noticeOf('a'), undefined],
  ['the notice has the wrong token', null, noticeOf('a', 'c'), undefined],
])(
  'a stored notice about a failed mission is shown, unless the notice is invalid or another mission is active (%s)',
  async (_rule, active, notice, expected) => {
    const { shown, useMissionStore } = await openTab(active, { missionCrashNotice: () => Promise.resolve(notice) });
    await new Promise((resolve) => setTimeout(resolve));
    expect(shown()).toBe(expected);
    expect(useMissionStore.getState().activeMission?.token).toBe(expected ? undefined : (active ?? undefined));
  },
);

test('the notice about a failed mission stays on the screen until the main process has received the player’s confirmation', async () => {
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
