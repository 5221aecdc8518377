/** Keeps the game up to date: finds a newer version, downloads it if the player wants, and installs it after the shutdown. */
import type { UpdateState } from '../../bridge/programUpdates.ts';
import type { ShellUpdater } from '../../desktop/programUpdaterTypes.ts';
import type { ClockWithServerTime } from '../clock.ts';
import { errorText } from '../errorText.ts';
import { isFeedExpired, type UpdateFeed, type UpdateFeedSource, type UpdateRequest } from './updateFeedFromGameServer.ts';
import { isHttp401, normalizeProgress, normalizeReleaseNotes } from './updateProgress.ts';
import { isBelowMinimum, isNewer } from './versions.ts';

export interface GameUpdaterServices extends UpdateRequest {
  readonly channel: UpdateFeedSource;
  readonly isPackaged: boolean;
  readonly updater: ShellUpdater;
  /** Uploads and seals the save, and closes the window. */
  readonly prepareForUpdateShutdown: () => Promise<void>;
  readonly onStateChange: (state: UpdateState) => void;
  readonly clock: Pick<ClockWithServerTime, 'serverNow'>;
}

/** No method rejects: every failure becomes a state. */
export interface GameUpdater {
  getState(): UpdateState;
  check(): Promise<UpdateState>;
  download(): Promise<UpdateState>;
  /** Ends the program and installs the update. Further calls don't begin a second installation. */
  install(): Promise<UpdateState>;
  /** To be called when the server refuses this version, which then counts as too old until the program ends. */
  notifyUnsupportedClient(): void;
  /** Checks again if nobody was signed in at the first check, because the server offers updates only to signed-in players. */
  recheckAfterLogin(): Promise<UpdateState>;
}

type ErrorCode = NonNullable<UpdateState['error']>['code'];

const nothingKnown = { releaseNotes: null, releaseNotesByLanguage: null, progress: null, error: null, unsupportedReason: null };

export const createCoreUpdater = (services: GameUpdaterServices): GameUpdater => {
  const { channel, updater, clock, currentVersion, platform, arch } = services;
  let state: UpdateState = {
    phase: 'idle',
    currentVersion,
    latestVersion: null,
    minimumSupportedVersion: null,
    ...nothingKnown,
    belowMinimum: false,
    mandatory: false,
  };
  let serverRejected = false;
  /** The update feed from which the updater has read the offered version. Null when reading it has failed. */
  let activeFeed: UpdateFeed | null = null;
  let hasChecked = false;
  let loginRecheckPending = false;
  let checking: Promise<UpdateState> | null = null;
  let downloading: Promise<UpdateState> | null = null;
  let installing: Promise<UpdateState> | null = null;

  const set = (changes: Partial<UpdateState>): UpdateState => {
    state = { ...state, ...changes };
    services.onStateChange(state);
    return state;
  };
  const setUnsupported = (unsupportedReason: UpdateState['unsupportedReason']): UpdateState =>
    set({ phase: 'unsupported', unsupportedReason, error: null, progress: null, belowMinimum: serverRejected });
  const fail = (code: ErrorCode, cause: unknown): UpdateState => {
    const message = errorText(cause);
    console.error(`[update] ${code}: ${message}`);
    const error = { code, message };
    return set({ phase: 'error', error, unsupportedReason: null, progress: null, belowMinimum: serverRejected });
  };

  const resolveFeed = () => channel.resolveUpdateFeed({ platform, arch, currentVersion });
  const readFeed = async (feed: UpdateFeed) => {
    activeFeed = null;
    updater.setRequestHeaders(feed.requestHeaders);
    updater.setFeedURL(feed.feedUrl);
    const found = await updater.checkForUpdates();
    activeFeed = feed;
    return found;
  };
  const isTooOld = ({ minimumSupportedVersion }: UpdateFeed): boolean =>
    serverRejected || isBelowMinimum(currentVersion, minimumSupportedVersion);

  const runCheck = async (): Promise<UpdateState> => {
    if (!services.isPackaged) {
      console.log('[update] 개발 실행이라 업데이트 확인을 건너뜁니다');
      return setUnsupported('dev');
    }
    // If the last installation has failed, this check only reports the failure. `hasChecked` stays false, so that the next check
    // counts as the first one.
    const installFailure = updater.takeInstallFailure();
    if (installFailure) return fail('install-failed', new Error(installFailure));
    const isFirst = !hasChecked;
    hasChecked = true;
    set({ phase: 'checking', error: null, unsupportedReason: null, progress: null });
    const found = await resolveFeed();
    if (!found.ok) {
      loginRecheckPending = found.reason === 'not-authenticated' && (isFirst || loginRecheckPending);
      if (found.reason !== 'up-to-date') return setUnsupported(found.reason);
      return set({ phase: 'not-available', latestVersion: found.version, ...nothingKnown, belowMinimum: serverRejected });
    }
    loginRecheckPending = false;
    const { feed } = found;
    const { minimumSupportedVersion, releaseNotesByLanguage, mandatory } = feed;
    if (isFeedExpired(feed, clock.serverNow())) {
      console.warn('[update] 발급받은 접근 권한이 이미 만료되었습니다');
      return setUnsupported('service-unavailable');
    }
    try {
      const { updateInfo } = await readFeed(feed);
      const latestVersion = updateInfo.version || feed.version;
      if (!latestVersion || !isNewer(latestVersion, currentVersion)) {
        const none = { phase: 'not-available', latestVersion, minimumSupportedVersion } as const;
        return set({ ...none, ...nothingKnown, belowMinimum: serverRejected });
      }
      const releaseNotes = feed.releaseNotes ?? normalizeReleaseNotes(updateInfo.releaseNotes);
      const notes = { ...nothingKnown, releaseNotes, releaseNotesByLanguage };
      const limits = { minimumSupportedVersion, belowMinimum: isTooOld(feed), mandatory };
      return set({ phase: 'available', latestVersion, ...limits, ...notes });
    } catch (error) {
      return fail('check-failed', error);
    }
  };

  const refreshFeed = async (): Promise<void> => {
    const found = await resolveFeed();
    if (!found.ok) throw new Error(found.message);
    const { feed } = found;
    if (isFeedExpired(feed, clock.serverNow())) throw new Error('Update access token is already expired');
    const { updateInfo } = await readFeed(feed);
    const { minimumSupportedVersion, mandatory, releaseNotes } = feed;
    const latestVersion = updateInfo.version || feed.version;
    // The server may offer another version now than at the last check, so the version is compared again.
    if (!latestVersion || !isNewer(latestVersion, currentVersion)) throw new Error('UPDATE_NOT_NEWER');
    set({ latestVersion, minimumSupportedVersion, belowMinimum: isTooOld(feed), mandatory, releaseNotes });
  };

  const runDownload = async (): Promise<UpdateState> => {
    const begin = () => set({ phase: 'downloading', error: null, unsupportedReason: null, progress: normalizeProgress({}) });
    begin();
    try {
      // `activeFeed` is null when the updater couldn't read the last feed. The updater then doesn't know yet what to download.
      const isStale = activeFeed === null || isFeedExpired(activeFeed, clock.serverNow());
      if (isStale) await refreshFeed();
      try {
        await updater.downloadUpdate();
      } catch (error) {
        if (isStale || !isHttp401(error)) throw error;
        await refreshFeed();
        begin();
        await updater.downloadUpdate();
      }
      return set({ phase: 'downloaded', error: null, progress: state.progress && { ...state.progress, percent: 100 } });
    } catch (error) {
      return fail('download-failed', error);
    }
  };

  const runInstall = async (): Promise<UpdateState> => {
    set({ phase: 'installing', error: null, unsupportedReason: null });
    try {
      await services.prepareForUpdateShutdown();
      updater.quitAndInstall(false, true);
      return state;
    } catch (error) {
      return fail('install-failed', error);
    }
  };

  const check = async (): Promise<UpdateState> => {
    if (downloading || installing) return state;
    checking ??= runCheck().finally(() => {
      checking = null;
    });
    return checking;
  };

  updater.onProgress((progress) => {
    if (state.phase === 'downloading') set({ progress: normalizeProgress(progress) });
  });
  updater.onError((error) => {
    if (state.phase === 'error' || state.phase === 'installing') return;
    fail(state.phase === 'downloading' ? 'download-failed' : 'check-failed', error);
  });

  return {
    getState: () => state,
    check,
    download: async () => {
      const isOffered = (state.phase === 'available' || state.phase === 'error') && state.latestVersion !== null;
      if (installing || (!downloading && !isOffered)) return state;
      downloading ??= runDownload().finally(() => {
        downloading = null;
      });
      return downloading;
    },
    install: async () => {
      if (!installing && state.phase !== 'downloaded') return state;
      installing ??= runInstall();
      return installing;
    },
    notifyUnsupportedClient: () => {
      const isNews = !serverRejected;
      serverRejected = true;
      if (!state.belowMinimum) set({ belowMinimum: true });
      if (isNews) void check();
    },
    recheckAfterLogin: async () => {
      await checking;
      return loginRecheckPending ? check() : state;
    },
  };
};
