/*
 * Runs the real update logic and the real parser of server replies against a mocked updater and a
 * clock that stands still. `createUpdater` queues the server's answers, builds the core on top of
 * the mocks and returns both together, so that a test can call `check` or `download` and then
 * inspect what reached the updater. The core remembers its phase and earlier checks, so the order
 * of calls within a test matters, and a test that needs a fresh history builds another updater.
 * The last tests call the helpers for progress, error messages, release notes and versions
 * directly.
 */
import { expect, test, vi } from 'vitest';
import type { UpdateState } from '../../bridge/programUpdates.ts';
import type { DownloadProgress, ShellUpdater } from '../../desktop/programUpdaterTypes.ts';
import { createManualClock } from '../testClock.ts';
import { createCoreUpdater, type GameUpdaterServices } from './gameUpdater.ts';
import { parseUpdateFeedResponse, type UpdateFeedResult } from './updateFeedFromGameServer.ts';
import { isHttp401, normalizeProgress, normalizeReleaseNotes } from './updateProgress.ts';
import { isBelowMinimum } from './versions.ts';

/**
 * Shared by the tests, which works because none of them moves it. It stands at the start of 2024
 * in UTC.
 */
const clock = createManualClock();
/**
 * The minimum equals the offered version, so the installed 1.9.5 counts as too old unless a test
 * changes this. There is no `expiresAt`, so the access doesn't expire.
 */
const reply = { version: '1.10.0', feedUrl: 'https://feed', accessToken: 'secret', minimumSupportedVersion: '1.10.0' };
/**
 * Goes through the real parser, so a change can also turn the offer into a refusal: `offer({
 * available: false })` gives the reason 'up-to-date' with version 1.10.0.
 */
const offer = (changes = {}) => parseUpdateFeedResponse(200, { ...reply, ...changes });
const signedOut: UpdateFeedResult = { ok: false, reason: 'not-authenticated', message: '' };

/**
 * The answers are used up in order, one for each request to the server. After the last one every
 * request gets the plain offer, so `createUpdater([])` finds 1.10.0 each time.
 */
const createUpdater = (answers: readonly UpdateFeedResult[], changes: Partial<GameUpdaterServices> = {}) => {
  const waiting = [...answers];
  const resolveUpdateFeed = vi.fn(async () => waiting.shift() ?? offer());
  // A placeholder until the core registers its own listener through `onProgress`.
  let tellProgress = (_: DownloadProgress): void => undefined;
  const updater = {
    setFeedURL: vi.fn(),
    setRequestHeaders: vi.fn(),
    checkForUpdates: vi.fn<ShellUpdater['checkForUpdates']>(async () => ({ updateInfo: { version: '1.10.0' } })),
    downloadUpdate: vi.fn<ShellUpdater['downloadUpdate']>(async () => undefined),
    takeInstallFailure: vi.fn<ShellUpdater['takeInstallFailure']>(() => null),
    quitAndInstall: vi.fn(),
    onProgress: (listener: typeof tellProgress) => {
      tellProgress = listener;
      return () => undefined;
    },
    // The core's error listener is dropped, so in these tests a failure reaches the core only
    // through a rejected or throwing call.
    onError: () => () => undefined,
  };
  const states: UpdateState[] = [];
  const prepareForUpdateShutdown = vi.fn(async (): Promise<void> => undefined);
  const core = createCoreUpdater({
    channel: { resolveUpdateFeed },
    currentVersion: '1.9.5',
    platform: 'linux',
    arch: 'x64',
    isPackaged: true,
    updater,
    prepareForUpdateShutdown,
    clock,
    // Keeps each state in the order it was reported, including those in between that a returned
    // promise doesn't show.
    onStateChange: (state) => void states.push(state),
    ...changes,
  });
  // `tellProgress` must be read after `createCoreUpdater` has run, because only then does it hold
  // the core's listener. Read earlier, it would be the placeholder, and reports would go nowhere.
  return { ...core, ...updater, resolveUpdateFeed, states, prepareForUpdateShutdown, tellProgress: tellProgress };
};

/**
 * A time relative to the clock, as the server writes it: `second(-1)` is 2023-12-31T23:59:59.000Z,
 * already past.
 */
const second = (offset: number) => new Date(clock.now() + offset * 1000).toISOString();

test.each([
  ['a newer version', offer(), { phase: 'available', latestVersion: '1.10.0', belowMinimum: true, mandatory: false }],
  ['nothing newer', offer({ available: false, version: '1.4.0' }), { phase: 'not-available', latestVersion: '1.4.0' }],
  ["a player who isn't signed in", signedOut, { phase: 'unsupported', unsupportedReason: 'not-authenticated' }],
  ['a broken server', parseUpdateFeedResponse(500, null), { phase: 'unsupported', unsupportedReason: 'service-unavailable' }],
  ['no access to the download', offer({ accessToken: '' }), { phase: 'unsupported', unsupportedReason: 'service-unavailable' }],
  ['an expired access to the download', offer({ expiresAt: second(-1) }), { phase: 'unsupported' }],
  ['an invalid minimum version', offer({ minimumSupportedVersion: 'v1.10.0' }), { phase: 'available', belowMinimum: false }],
])('when the game checks for updates, the player is told the outcome (case: %s)', async (_, answer, expected) => {
  const { check, setFeedURL } = createUpdater([answer]);
  expect(await check()).toMatchObject(expected);
  // The address is handed over only once the feed is accepted and not expired. In the case of
  // nothing newer, the server's own answer therefore ends the check, before any versions are
  // compared.
  expect(setFeedURL.mock.calls.length).toBe(expected.phase === 'available' ? 1 : 0);
});

test.each(['1.9.5', '1.9.4', '1.0.0-beta'])(
  'an update is offered only if it is newer than the installed version 1.9.5 (not offered: %s)',
  async (version) => {
    const { check, checkForUpdates, download, downloadUpdate } = createUpdater([]);
    // The server's feed still names 1.10.0, but the version that the updater reads from the list
    // takes precedence over it.
    checkForUpdates.mockResolvedValue({ updateInfo: { version } });
    expect(await check()).toMatchObject({ phase: 'not-available', latestVersion: version });
    await download();
    expect(downloadUpdate).not.toHaveBeenCalled();
  },
);

test("a game started from the project folder doesn't look for updates", async () => {
  const { check, recheckAfterLogin, resolveUpdateFeed } = createUpdater([], { isPackaged: false });
  await check();
  // The check stops before it asks the server, so no recheck is pending and the sign-in merely
  // returns the current state.
  expect(await recheckAfterLogin()).toMatchObject({ phase: 'unsupported', unsupportedReason: 'dev' });
  expect(resolveUpdateFeed).not.toHaveBeenCalled();
});

test('a failed installation of an update is reported before the update is offered again', async () => {
  const { check, recheckAfterLogin, takeInstallFailure } = createUpdater([signedOut]);
  // Only the first check sees the failure, and it returns before it counts as a check. The second
  // one is thus still the first for the sign-in rule: it gets `signedOut`, which makes the recheck
  // after the sign-in ask again and receive the default offer.
  takeInstallFailure.mockReturnValueOnce('UPDATE_FOLDER_HELD');
  expect(await check()).toMatchObject({ phase: 'error', error: { code: 'install-failed', message: 'UPDATE_FOLDER_HELD' } });
  expect(await check()).toMatchObject({ phase: 'unsupported' });
  expect(await recheckAfterLogin()).toMatchObject({ phase: 'available' });
});

test('after a sign-in, the game looks for updates again only if nobody was signed in at the first check', async () => {
  const first = createUpdater([signedOut]);
  await first.check();
  expect(await first.recheckAfterLogin()).toMatchObject({ phase: 'available' });
  // The first check finds an offer, so the refusal at the second leaves no recheck pending. Had
  // the game asked a third time, it would have got the default offer and the phase 'available'.
  const later = createUpdater([offer(), signedOut]);
  await later.check();
  await later.check();
  expect(await later.recheckAfterLogin()).toMatchObject({ phase: 'unsupported' });
});

test("if the server refuses the game's version, the game looks for an update once", async () => {
  const { notifyUnsupportedClient, getState, check, resolveUpdateFeed } = createUpdater([offer({ available: false })]);
  // Starts a check without waiting for it, but `belowMinimum` is already set when the call
  // returns.
  notifyUnsupportedClient();
  expect(getState().belowMinimum).toBe(true);
  notifyUnsupportedClient();
  // Joins the check that is still running, which is why the server is asked only once. The flag
  // outlasts the answer, because a refused version stays too old.
  expect(await check()).toMatchObject({ phase: 'not-available', belowMinimum: true });
  expect(resolveUpdateFeed).toHaveBeenCalledOnce();
});

test('if the access token for an update expires during the download, the token is renewed once', async () => {
  // The message says nothing about access, so the refusal has to be recognised by `statusCode`.
  const refusal = Object.assign(new Error('no'), { statusCode: 401 });
  const renewed = createUpdater([offer(), offer({ accessToken: 'new' })]);
  await renewed.check();
  renewed.downloadUpdate.mockRejectedValueOnce(refusal);
  expect(await renewed.download()).toMatchObject({ phase: 'downloaded', progress: { percent: 100 } });
  expect(renewed.setRequestHeaders).toHaveBeenLastCalledWith({ Authorization: 'Bearer new' });

  const refused = createUpdater([]);
  await refused.check();
  // Refuses every attempt. After one renewal the second refusal ends the download, hence two calls
  // and not an endless loop.
  refused.downloadUpdate.mockRejectedValue(refusal);
  expect(await refused.download()).toMatchObject({ phase: 'error', error: { code: 'download-failed' } });
  expect(refused.downloadUpdate).toHaveBeenCalledTimes(2);
  refused.downloadUpdate.mockResolvedValue(undefined);
  // A failed download keeps the offered version, so the player can try again from the phase
  // 'error'.
  expect(await refused.download()).toMatchObject({ phase: 'downloaded', error: null });
});

test('if the server offers an older version when the access token for an update is renewed, the download fails', async () => {
  const { check, download, checkForUpdates, downloadUpdate } = createUpdater([]);
  await check();
  downloadUpdate.mockRejectedValueOnce(Object.assign(new Error('no'), { statusCode: 401 }));
  // The check has already read 1.10.0, so only the renewal meets 1.0.0. It throws before the
  // second attempt, which leaves `downloadUpdate` at one call.
  checkForUpdates.mockResolvedValue({ updateInfo: { version: '1.0.0' } });
  expect(await download()).toMatchObject({ phase: 'error', error: { message: 'UPDATE_NOT_NEWER' } });
  expect(downloadUpdate).toHaveBeenCalledOnce();
});

test("if the list of updates couldn't be read, the next download reads it first", async () => {
  const { check, download, checkForUpdates, downloadUpdate } = createUpdater([]);
  await check();
  // The second reading fails and leaves no usable feed, while `latestVersion` from the first check
  // still permits a download.
  checkForUpdates.mockRejectedValueOnce(new Error('offline'));
  expect(await check()).toMatchObject({ phase: 'error', latestVersion: '1.10.0' });
  // Two readings come from the checks and the third from the download itself. If the expectation
  // fails here, the core turns the error into a state, and the phase expected below shows it.
  downloadUpdate.mockImplementation(async () => expect(checkForUpdates).toHaveBeenCalledTimes(3));
  expect(await download()).toMatchObject({ phase: 'downloaded' });
});

test('an update is installed once, and only after the game has shut down properly', async () => {
  const { check, download, install, quitAndInstall, prepareForUpdateShutdown } = createUpdater([]);
  // Nothing has been downloaded yet, so this call changes nothing. Otherwise `quitAndInstall`
  // would be counted twice at the end.
  await install();
  await check();
  await download();
  prepareForUpdateShutdown.mockImplementation(async () => {
    expect(quitAndInstall).not.toHaveBeenCalled();
  });
  // The second call gets the promise of the first, so the shutdown runs once.
  await Promise.all([install(), install()]);
  expect(await check()).toMatchObject({ phase: 'installing' });
  expect(quitAndInstall.mock.calls).toEqual([[false, true]]);
});

test('the download progress of an update is reported only during the download', async () => {
  const { check, download, downloadUpdate, tellProgress, states } = createUpdater([]);
  await check();
  tellProgress({ percent: 5 });
  downloadUpdate.mockImplementation(async () => tellProgress({ percent: 33.5 }));
  await download();
  // The states are checking, available, the start of the download, the one report and the end. The
  // report of 5 percent came before the download and is missing; 33.5 is rounded to 34.
  expect(states.map(({ progress }) => progress?.percent)).toEqual([undefined, undefined, 0, 34, 100]);
});

test.each([
  [
    { transferred: 150, total: 100 },
    { percent: 100, transferred: 100 },
  ],
  [{ transferred: 1, total: 3 }, { percent: 33 }],
  [
    { percent: Number.NaN, total: -1 },
    { percent: 0, transferred: 0, total: 0, bytesPerSecond: 0 },
  ],
])('the download progress is limited to valid values (reported: %o, shown: %o)', (raw, expected) =>
  expect(normalizeProgress(raw)).toMatchObject(expected),
);

// The number alone isn't enough: it must stand as a whole number in a wording that marks it as a
// status.
test.each([
  ['HTTP 401', true],
  ['status code: 401', true],
  ['401 Unauthorized', true],
  ['HTTP 4011', false],
  ['got 401 bytes', false],
])(
  'the game recognises from the error message that the access token for an update has expired (error: "%s", expired: %s)',
  (message, expected) => expect(isHttp401(new Error(message))).toBe(expected),
);

test('release notes of several versions become one text', () => {
  expect(normalizeReleaseNotes([{ note: ' One ' }, { note: ' ' }, { note: 'Two' }])).toBe('One\n\nTwo');
  // Parts are compared as numbers: as text, 1.9.5 would come after 1.10.0. An equal version isn't
  // below the minimum, and a minimum with only two parts doesn't count.
  expect([isBelowMinimum('1.9.5', '1.10.0'), isBelowMinimum('1.10.0', '1.10.0'), isBelowMinimum('1.9.5', '1.10')]).toEqual([
    true,
    false,
    false,
  ]);
});
