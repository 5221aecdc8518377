/**
 * Repeats requests whose answers got lost, until the server says what became of them. Each request keeps its id, because the
 * server might have booked it already. Before a newer wish is sent, all these requests are sent once more.
 */
import type { LateAnswer } from '../../bridge/v1/lateAnswers.ts';
import type { RequestJournalEntry, V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import type { Clock } from '../clock.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { type CompanyChangingCall, findCompanyChangingCall, type MutationName, V1_MUTATIONS } from './changes.ts';
import { createContextSingleFlight } from './concurrentCallDeduplicator.ts';
import type { RequestJournal } from './requestJournal.ts';
import { RETRY_PAUSE_MS, retryAfterPause, retryWhilePlayerWaits } from './retryWhilePlayerWaits.ts';
import type { MutationBody } from './serverCalls.ts';
import type { V1Caller } from './v1Caller.ts';

export interface LateAnswerServices extends Pick<SharedServices, 'requestContext' | 'clock'> {
  readonly requestJournal: Pick<RequestJournal, 'pending' | 'openSteps' | 'findPending' | 'plan' | 'complete'>;
  /** Whether the request is on its way to the server now. */
  readonly isUnderWay: (requestId: string) => boolean;
  readonly onLateAnswer: (answer: LateAnswer) => void;
  readonly onNextSteps: () => void;
  /** Determines the crew of the player's mission again, from the staff in the save, and tells the page. */
  readonly restoreMissionCrew: () => void;
}

/** A request whose outcome is reported to the page. `body` is what was sent, even if the request journal doesn't keep it. */
type ToldRequest = Pick<RequestJournalEntry, 'endpoint' | 'requestId' | 'fingerprint' | 'body' | 'about'>;

export interface LateAnswerTeller {
  /**
   * Tells the page about an answer that the page isn't waiting for, so that it can show the new money, positions and crews. Does
   * nothing while the outcome is unknown. `isUnasked`: the player didn't ask for this change, and needs no message.
   */
  readonly tellLateAnswer: (request: ToldRequest, result: V1Result, isUnasked?: boolean) => void;
}

interface OpenRequest {
  readonly entry: RequestJournalEntry;
  readonly change: CompanyChangingCall;
}

/** A request that is being sent again. */
interface Repetition {
  readonly answer: Promise<V1Result>;
  /** Ends the pause before the request is sent again, because somebody waits for the answer now. */
  readonly hurry: () => void;
  /** Set when the page itself awaits this answer, and needs no separate message. Returns false once that page is gone. */
  isHeard?: () => boolean;
}

/**
 * Whether the server has refused this attempt only for the moment, and has certainly not booked it. After an internal error of
 * the server (500) or half an answer, that isn't certain.
 */
const isPostponed = (result: V1Result): result is V1Failure =>
  !result.ok && result.retryable && result.status > 0 && result.status !== 500 && result.code !== 'MALFORMED_RESPONSE';

/** Whether the answer got lost. If so, only repeating the request can show whether the server has booked it. */
const isLost = (result: V1Result): boolean => !result.ok && result.retryable && !isPostponed(result);

/** Sends a queued operation again until it is answered, or the player has waited long enough. Each try is the same request. */
export const askUntilAnswered = <Data>(
  clock: Pick<Clock, 'after' | 'monotonicNow'>,
  ask: () => Promise<V1Result<Data>>,
): Promise<V1Result<Data>> =>
  retryWhilePlayerWaits(clock, ask(), (result) => (result.requestId && isLost(result) ? retryAfterPause(clock, ask) : null));

const openRequestOf = (entry: RequestJournalEntry | null): OpenRequest | null => {
  const change = entry && findCompanyChangingCall(entry.endpoint);
  return change?.asksAgain === 'late' && entry?.body ? { entry, change } : null;
};

const isPlace = ({ endpoint }: RequestJournalEntry): boolean => findCompanyChangingCall(endpoint)?.replacesEarlier === true;

export const createLateAnswerCollector = (services: LateAnswerServices, v1Caller: V1Caller) => {
  const { requestJournal, requestContext, clock } = services;
  const passes = createContextSingleFlight();
  const repetitions = new Map<string, Repetition>();
  /** The server's temporary refusals, by request id. Contains only requests that the server has certainly not booked. */
  const postponed = new Map<string, V1Failure>();
  /** A number that changes each time a page begins to load. */
  let page = 0;
  /** Whether the page can be told of late answers. A page that is still loading would miss them. */
  let isPageReady = false;

  const ownRequests = (): readonly RequestJournalEntry[] => {
    const { accountId } = requestContext.capture();
    return requestJournal.pending().filter((entry) => entry.accountId === accountId);
  };

  /**
   * Determines the crew of the player's mission again if a crew change was refused for good, and no other crew change is open.
   */
  const confirmCrew = (result: V1Result): void => {
    const isRefused = !result.ok && !result.retryable && result.status > 0;
    if (isRefused && !ownRequests().some(({ endpoint }) => findCompanyChangingCall(endpoint)?.crews === 'seats'))
      services.restoreMissionCrew();
  };

  /** Sends the request again, or joins a repetition that is under way. */
  const repeat = ({ entry, change }: OpenRequest, pauseMs = 0): Repetition => {
    const { requestId, fingerprint } = entry;
    const running = repetitions.get(requestId);
    if (running) {
      if (pauseMs === 0) running.hurry();
      return running;
    }
    const context = requestContext.capture();
    let hurry = (): void => undefined;
    const pause = new Promise<void>((end) => {
      hurry = end;
      if (pauseMs > 0) clock.after(pauseMs, end);
      else end();
    });
    const isHeard = () => repetition.isHeard?.() ?? true;
    // The request journal has stored this body for the same call, so it has the right type.
    const body = entry.body as MutationBody<MutationName>;
    const answer = pause
      .then(() => v1Caller.mutate(change.name, body, fingerprint ?? '', { requestId, isHeard }))
      .then((result: V1Result) => {
        if (!isPostponed(result)) postponed.delete(requestId);
        return result;
      })
      .finally(() => repetitions.delete(requestId));
    if (change.crews === 'seats') {
      answer.then((result) => requestContext.isCurrent(context) && confirmCrew(result)).catch(() => undefined);
    }
    const repetition: Repetition = { answer, hurry };
    repetitions.set(requestId, repetition);
    return repetition;
  };

  const awaitRepetition = (open: OpenRequest, isHeard: () => boolean, pauseMs?: number): Promise<V1Result> => {
    const repetition = repeat(open, pauseMs);
    repetition.isHeard = isHeard;
    return repetition.answer;
  };

  const tell = ({ endpoint, requestId, fingerprint, body, about }: ToldRequest, result: V1Result, isUnasked = false): void => {
    const wish = {
      call: `POST ${endpoint}`,
      requestId,
      wish: fingerprint ?? '',
      request: body,
      ...(about && { about }),
      ...(isUnasked && { isUnasked }),
    };
    const outcome = () => {
      if (!result.ok) return { refusal: readRefusalCode(result) };
      const { data, projection, next } = result;
      return { data, ...(projection && { projection }), ...(next && { next }) };
    };
    // The reply was checked when it arrived, so it has the type that belongs to this call.
    services.onLateAnswer({ ...wish, ...outcome() } as LateAnswer);
  };

  const tellLateAnswer: LateAnswerTeller['tellLateAnswer'] = (request, result, isUnasked) => {
    // "REQUEST_ALREADY_RESOLVED" means that another call has already received the answer, and has told the page.
    const isOver = result.ok || (!result.retryable && result.code !== 'REQUEST_ALREADY_RESOLVED');
    if (isOver) tell(request, result, isUnasked);
  };

  /** Sends the request again, and tells the page what became of it. Returns false when there was no answer this time either. */
  const collectOne = async (open: OpenRequest): Promise<boolean> => {
    const context = requestContext.capture();
    const repetition = repeat(open);
    const result = await repetition.answer;
    // Even if this attempt was refused for the moment, or by this program (status 0), an earlier one may have been booked.
    const isDefinite = result.ok || (!result.retryable && result.status > 0);
    if (isDefinite && !repetition.isHeard && requestContext.isCurrent(context)) tell(open.entry, result);
    return result.ok || result.code !== 'NETWORK_ERROR';
  };

  const collect = async (): Promise<void> => {
    const context = requestContext.capture();
    // One request whose answer never gets through must not hold up the others. Only two such requests in a row end the loop.
    let triesLeft = 2;
    for (const entry of ownRequests()) {
      const open = services.isUnderWay(entry.requestId) ? null : openRequestOf(entry);
      if (!open) continue;
      const isAnswered = await collectOne(open).catch((error) => {
        console.error('[late answers]', entry.endpoint, error);
        return true;
      });
      triesLeft = isAnswered ? 2 : triesLeft - 1;
      if (triesLeft === 0 || !requestContext.isCurrent(context)) return;
    }
  };

  /** Sends each open request once more. Stops early if the server can't be reached. */
  const collectLateAnswers = (): Promise<void> => passes(requestContext.capture(), collect);

  const remindOfNextSteps = (): void => {
    if (requestJournal.openSteps(requestContext.capture().accountId).length > 0) services.onNextSteps();
  };

  const hasOpenRequests = (): boolean => ownRequests().some((entry) => openRequestOf(entry) !== null);

  /** Gives up the requests with this path that were refused for the moment, because the player now wants something else. */
  const dropPostponed = (path: string): void => {
    for (const entry of ownRequests()) {
      const { requestId, endpoint } = entry;
      const refusal = postponed.get(requestId);
      const open = openRequestOf(entry);
      if (endpoint !== path || !refusal || !open || services.isUnderWay(requestId)) continue;
      requestJournal.complete(requestId);
      postponed.delete(requestId);
      tell(entry, refusal);
    }
  };

  /** Sends the same request again until it is answered, or the player has waited long enough. */
  const untilAnswered = (first: Promise<V1Result>, isHeard: () => boolean): Promise<V1Result> => {
    const context = requestContext.capture();
    return retryWhilePlayerWaits(clock, first, (result) => {
      const { requestId } = result;
      if (!isLost(result) || !isHeard() || !requestContext.isCurrent(context)) return null;
      const requests = ownRequests();
      const open = openRequestOf(requests.find((entry) => entry.requestId === requestId) ?? null);
      // Several open requests that move people or the hub must be sent in the order of the clicks, which only `collect` does.
      const mustKeepOrder = open?.change.replacesEarlier && requests.filter(isPlace).length > 1;
      return open && !mustKeepOrder ? awaitRepetition(open, isHeard, RETRY_PAUSE_MS) : null;
    });
  };

  const mutate: V1Caller['mutate'] = async (name, body, fingerprint, options) => {
    const path = V1_MUTATIONS[name];
    const change = findCompanyChangingCall(path);
    if (change?.asksAgain !== 'late') return v1Caller.mutate(name, body, fingerprint, options);

    const askingPage = page;
    const isHeard = () => page === askingPage;
    const send = () => v1Caller.mutate(name, body, fingerprint, { ...options, isHeard });
    /** Every further try is the same change, so its reply has the same type. */
    const patiently = (first: Promise<V1Result>) => untilAnswered(first, isHeard) as ReturnType<typeof send>;

    const known = requestJournal.findPending(path, fingerprint, requestContext.capture().accountId);
    const open = openRequestOf(known);
    // While the first request is under way, a second click is a new wish. After a lost answer, it is the same wish again.
    const isSame = open && (repetitions.has(open.entry.requestId) || !services.isUnderWay(open.entry.requestId));
    if (isSame) {
      requestJournal.plan(open.entry.requestId, options?.next);
      return patiently(awaitRepetition(open, isHeard));
    }
    if (hasOpenRequests()) await collectLateAnswers();
    if (change.replacesEarlier) dropPostponed(path);
    const first = send().then((result) => {
      // If the server refuses the first attempt for the moment, nothing is booked. If only a later attempt is refused, that isn't
      // certain, because the first attempt may have been booked.
      if (isPostponed(result) && result.requestId) postponed.set(result.requestId, result);
      return result;
    });
    return patiently(first);
  };

  return {
    /** Sends each open request once more. Does nothing while the page is loading. */
    collectLateAnswers: async (): Promise<void> => {
      if (isPageReady) await collectLateAnswers();
    },
    /** To be called when a page begins to load. The page before it is gone, and no longer hears the answers to its requests. */
    onPageLoading: (): void => {
      page += 1;
      isPageReady = false;
    },
    /** To be called when the page has loaded, and the save is in line with the server. */
    onPageReady: (): void => {
      isPageReady = true;
    },
    remindOfNextSteps,
    tellLateAnswer,
    v1Caller: { ...v1Caller, mutate } satisfies V1Caller,
  };
};
