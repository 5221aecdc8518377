/** Everything that the page and the main process say to each other passes through here. */
import type { Check } from '../bridge/checks.ts';
import { type Handlers, innerChannels, objectsAfterVersion, objectsBeforeVersion, type Pushes } from '../bridge/objects.ts';
import type { AnyMember, ObjectTable } from '../bridge/table.ts';
import type { DesktopWindow, PageCall } from '../desktop/desktop.ts';
import { fits } from '../rules/shapes.ts';
import type { Clock } from './clock.ts';
import { errorText } from './errorText.ts';

/** Gives a handler that runs in the request context of the moment when the call arrives. */
export type ContextBound = <Args extends unknown[], Answer>(handler: (...args: Args) => Answer) => (...args: Args) => Answer;

interface HandlerSurroundings {
  readonly contextBound: ContextBound;
  readonly clock: Pick<Clock, 'monotonicNow'>;
}

type FailureAnswers = { readonly [Channel in keyof Handlers]?: (code: string) => ReturnType<Handlers[Channel]> };

/** The page reads these failures as values. Every other one fails its call. */
const failureAnswers: FailureAnswers = {
  'gamestate:load-sync': () => null,
  'gamestate:progress-write-sync': (code) => ({ ok: false, code: code || 'GAME_PROGRESS_WRITE_FAILED' }),
  'gamestate:new-game-sync': (error) => ({ ok: false, error }),
};

// Telemetry arrives every 20 ms: a handler that holds the process for longer than this holds up the flight.
const longestHoldMs = 100;

/** Gives the function that takes every call of the page. */
export const registerHandlers = (handlers: Handlers, { contextBound, clock }: HandlerSurroundings) => {
  const members = new Map(calledMembers().map((member) => [member.channel, member]));

  return (call: PageCall): unknown => {
    const channel = JSON.stringify(call.channel);
    const member = members.get(call.channel);
    if (member?.kind !== call.kind) {
      console.warn(`[bridge] ${channel} is no ${call.kind} channel and is refused`);
      if (call.kind === 'oneWay') return undefined;
      throw new Error('UNKNOWN_CHANNEL');
    }

    const known = call.channel as keyof Handlers;
    const startedAt = clock.monotonicNow();
    const elapsedMs = () => Math.round(clock.monotonicNow() - startedAt);
    const fail = (error: unknown): unknown => {
      const code = errorText(error);
      console.warn(`[bridge] ${channel} failed after ${elapsedMs()} ms: ${code}`);
      if (call.kind === 'oneWay') return undefined;
      const asValue = failureAnswers[known];
      if (asValue) return asValue(code);
      throw error;
    };

    try {
      const args = checkedArguments(member.takes.checks, call.args);
      // The checks have seen that these arguments fit this handler.
      const handler = handlers[known] as (...args: unknown[]) => unknown;
      const answer = contextBound(handler)(...args);
      if (elapsedMs() > longestHoldMs) console.warn(`[bridge] ${channel} held the main process for ${elapsedMs()} ms`);
      return answer instanceof Promise ? answer.catch(fail) : answer;
    } catch (error) {
      return fail(error);
    }
  };
};

/** What no check has seen is left out. */
const checkedArguments = (checks: readonly Check<unknown>[], args: readonly unknown[]): readonly unknown[] => {
  const wrong = checks.findIndex((check, place) => !fits(check, args[place]));
  if (wrong >= 0) throw new Error(`WRONG_ARGUMENT:${wrong + 1}`);
  return args.slice(0, checks.length);
};

const calledMembers = () => {
  const tables: ObjectTable[] = [...Object.values(objectsBeforeVersion), ...Object.values(objectsAfterVersion), innerChannels];
  return tables.flatMap((table) => Object.values(table)).filter(isCalled);
};

const isCalled = (member: AnyMember) => 'takes' in member;

export type PushToWindow = <Channel extends keyof Pushes>(channel: Channel, ...payload: Pushes[Channel]) => boolean | undefined;

/** Without a window, or without a listener in its page, a push is lost. False: the page is there and doesn't take it. */
export const createPushToWindow =
  (window: () => DesktopWindow | null): PushToWindow =>
  (channel, ...payload) =>
    window()?.push(channel, payload);
