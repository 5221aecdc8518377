/**
 * Wishes whose answers got lost. The server may have booked them, so they are asked for again by themselves, as the same
 * requests, until it has said what became of them; and once more before anything newer goes out.
 */
import type { LateAnswer } from '../../bridge/v1/lateAnswers.ts';
import type { RequestJournalEntry, V1Failure, V1Result } from '../../rules/records/server/result.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import type { Clock } from '../clock.ts';
import type { Ground } from '../ground/ground.ts';
import { type Change, changeOf, type MutationName, V1_MUTATIONS } from './changes.ts';
import { askAfterPause, askPatiently, PAUSE_MS } from './patience.ts';
import type { RequestJournal } from './requestJournal.ts';
import type { MutationBody } from './serverCalls.ts';
import { createContextSingleFlight } from './singleFlight.ts';
import type { V1Caller } from './v1Caller.ts';

export interface LateAnswerServices extends Pick<Ground, 'requestContext' | 'clock'> {
  readonly requestJournal: Pick<RequestJournal, 'pending' | 'openSteps' | 'findPending' | 'plan' | 'complete'>;
  /** Whether it is on its way to the server now. */
  readonly isUnderWay: (requestId: string) => boolean;
  readonly onLateAnswer: (answer: LateAnswer) => void;
  readonly onNextSteps: () => void;
  /** Another one each time that the page loads. */
  readonly currentPage: () => number;
  /** Confirms the stored mission's crew from the local staff, and tells the page. */
  readonly restoreMissionCrew: () => void;
}

/** With what was sent, where the journal doesn't keep that. */
type ToldRequest = Pick<RequestJournalEntry, 'endpoint' | 'requestId' | 'fingerprint' | 'body' | 'about'>;

export interface LateAnswerTeller {
  /**
   * The one way back to the page for whatever it doesn't wait for: money, places and crews follow there. Nothing is told
   * while nobody knows. `isUnasked`: the player didn't ask for it, and needs no news.
   */
  readonly tellLateAnswer: (request: ToldRequest, result: V1Result, isUnasked?: boolean) => void;
}

interface OpenRequest {
  readonly entry: RequestJournalEntry;
  readonly change: Change;
}

/** One that is being asked for again. */
interface Repetition {
  readonly answer: Promise<V1Result>;
  /** Ends the pause before it: somebody doesn't want to wait for that. */
  readonly hurry: () => void;
  /** Set when a page waits for it as for any answer, and need not be told. False once that page is gone. */
  isHeard?: () => boolean;
}

/** After a failure of its own, or half an answer, the server may have booked it all the same. */
const isPostponed = (result: V1Result): result is V1Failure =>
  !result.ok && result.retryable && result.status > 0 && result.status !== 500 && result.code !== 'MALFORMED_RESPONSE';

/** Only the same request, asked again, can tell what became of it. */
const isLost = (result: V1Result): boolean => !result.ok && result.retryable && !isPostponed(result);

/** For a wish that its caller keeps himself. The journal knows it too: each further try is the same request. */
export const askUntilAnswered = <Data>(
  clock: Pick<Clock, 'after' | 'monotonicNow'>,
  ask: () => Promise<V1Result<Data>>,
): Promise<V1Result<Data>> =>
  askPatiently(clock, ask(), (result) => (result.requestId && isLost(result) ? askAfterPause(clock, ask) : null));

const openRequestOf = (entry: RequestJournalEntry | null): OpenRequest | null => {
  const change = entry && changeOf(entry.endpoint);
  return change?.asksAgain === 'late' && entry?.body ? { entry, change } : null;
};

const isPlace = ({ endpoint }: RequestJournalEntry): boolean => changeOf(endpoint)?.replacesEarlier === true;

export const createLateAnswers = (services: LateAnswerServices, v1Caller: V1Caller) => {
  const { requestJournal, requestContext, clock } = services;
  const passes = createContextSingleFlight();
  const repetitions = new Map<string, Repetition>();
  /** By request, for those of which the server has never said but that it can't do them for the moment. */
  const postponed = new Map<string, V1Failure>();

  const ownRequests = (): readonly RequestJournalEntry[] => {
    const { accountId } = requestContext.capture();
    return requestJournal.pending().filter((entry) => entry.accountId === accountId);
  };

  /** While an answer was missing, nobody knew who sits where. With a refusal everybody has stayed. */
  const confirmCrew = (result: V1Result): void => {
    const isRefused = !result.ok && !result.retryable && result.status > 0;
    if (isRefused && !ownRequests().some(({ endpoint }) => changeOf(endpoint)?.crews === 'seats')) services.restoreMissionCrew();
  };

  /** Joins whoever is asking already. */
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
    // The journal keeps what was sent under this name.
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
      if (!result.ok) return { refusal: reasonOf(result) };
      const { data, projection, next } = result;
      return { data, ...(projection && { projection }), ...(next && { next }) };
    };
    // The change's contract has seen the reply.
    services.onLateAnswer({ ...wish, ...outcome() } as LateAnswer);
  };

  const tellLateAnswer: LateAnswerTeller['tellLateAnswer'] = (request, result, isUnasked) => {
    // Somebody else has got the answer, and told it.
    const isOver = result.ok || (!result.retryable && result.code !== 'REQUEST_ALREADY_RESOLVED');
    if (isOver) tell(request, result, isUnasked);
  };

  /** False when no answer came again. */
  const collectOne = async (open: OpenRequest): Promise<boolean> => {
    const context = requestContext.capture();
    const repetition = repeat(open);
    const result = await repetition.answer;
    // Refused here, or for the moment: nothing is known yet. Or somebody else has got the answer.
    const isDefinite = result.ok || (!result.retryable && result.status > 0);
    if (isDefinite && !repetition.isHeard && requestContext.isCurrent(context)) tell(open.entry, result);
    return result.ok || result.code !== 'NETWORK_ERROR';
  };

  const collect = async (): Promise<void> => {
    const context = requestContext.capture();
    // One whose answer never gets through must not hold up those behind it.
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

  /** Ends when all have been asked for once, or the server can't be reached. */
  const collectLateAnswers = (): Promise<void> => passes(requestContext.capture(), collect);

  const remindOfNextSteps = (): void => {
    if (requestJournal.openSteps(requestContext.capture().accountId).length > 0) services.onNextSteps();
  };

  const hasOpenRequests = (): boolean => ownRequests().some((entry) => openRequestOf(entry) !== null);

  /** The player wants something else by now. */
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

  /** Each further try is the same request; answered meanwhile, it is none. */
  const untilAnswered = (first: Promise<V1Result>, isHeard: () => boolean): Promise<V1Result> => {
    const context = requestContext.capture();
    return askPatiently(clock, first, (result) => {
      const { requestId } = result;
      if (!isLost(result) || !isHeard() || !requestContext.isCurrent(context)) return null;
      const requests = ownRequests();
      const open = openRequestOf(requests.find((entry) => entry.requestId === requestId) ?? null);
      // Only a pass keeps the order in which they were wanted.
      const mustKeepOrder = open?.change.replacesEarlier && requests.filter(isPlace).length > 1;
      return open && !mustKeepOrder ? awaitRepetition(open, isHeard, PAUSE_MS) : null;
    });
  };

  const mutate: V1Caller['mutate'] = async (name, body, fingerprint, options) => {
    const path = V1_MUTATIONS[name];
    const change = changeOf(path);
    if (change?.asksAgain !== 'late') return v1Caller.mutate(name, body, fingerprint, options);

    const page = services.currentPage();
    const isHeard = () => services.currentPage() === page;
    const send = () => v1Caller.mutate(name, body, fingerprint, { ...options, isHeard });
    /** The reply is that of the same change. */
    const patiently = (first: Promise<V1Result>) => untilAnswered(first, isHeard) as ReturnType<typeof send>;

    const known = requestJournal.findPending(path, fingerprint, requestContext.capture().accountId);
    const open = openRequestOf(known);
    // A second click on its way beside the first is another wish; one after a lost answer is the same.
    const isSame = open && (repetitions.has(open.entry.requestId) || !services.isUnderWay(open.entry.requestId));
    if (isSame) {
      requestJournal.plan(open.entry.requestId, options?.next);
      return patiently(awaitRepetition(open, isHeard));
    }
    if (hasOpenRequests()) await collectLateAnswers();
    if (change.replacesEarlier) dropPostponed(path);
    const first = send().then((result) => {
      // Only this one: before a later try it may have been booked.
      if (isPostponed(result) && result.requestId) postponed.set(result.requestId, result);
      return result;
    });
    return patiently(first);
  };

  return { collectLateAnswers, remindOfNextSteps, tellLateAnswer, v1Caller: { ...v1Caller, mutate } satisfies V1Caller };
};
