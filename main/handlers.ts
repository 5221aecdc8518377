/** All calls and messages between the page and the main process pass through here. */
import type { ApiMember, ApiTable } from '../bridge/channelDeclarations.ts';
import {
  channelsHiddenFromPage,
  type PageCallHandlers,
  type PushPayloads,
  pageApisPublishedFirst,
  pageApisPublishedLast,
} from '../bridge/pageApis.ts';
import type { DesktopWindow, PageCallWithWindow } from '../desktop/desktop.ts';
import { fits, type Shape } from '../rules/valueShapes.ts';
import type { RequestContextService } from './accountAndSaveOfRequest.ts';
import type { Clock } from './clock.ts';
import { errorText } from './errorText.ts';

interface HandlerSurroundings {
  /** All that a handler does belongs to the account and save that are current when the call arrives. */
  readonly requestContext: Pick<RequestContextService, 'run'>;
  readonly clock: Pick<Clock, 'monotonicNow'>;
}

type FailureAnswers = { readonly [Channel in keyof PageCallHandlers]?: (code: string) => ReturnType<PageCallHandlers[Channel]> };

/** On these channels, a failure is returned to the page as a value. On all others, the page's call fails. */
const failureAnswers: FailureAnswers = {
  'gamestate:load-sync': () => null,
  'gamestate:progress-write-sync': (code) => ({ ok: false, code: code || 'GAME_PROGRESS_WRITE_FAILED' }),
  'gamestate:new-game-sync': (error) => ({ ok: false, error }),
};

// A handler that holds the process for longer than this is logged, because it delays the telemetry, which arrives every 20 ms.
const longestHoldMs = 100;

/** Returns the function that answers every call from the page. */
export const registerHandlers = (handlers: PageCallHandlers, { requestContext, clock }: HandlerSurroundings) => {
  const members = new Map(calledMembers().map((member) => [member.channel, member]));

  return (call: PageCallWithWindow): unknown => {
    const channel = JSON.stringify(call.channel);
    const member = members.get(call.channel);
    if (member?.kind !== call.kind) {
      console.warn(`[bridge] ${channel} is no ${call.kind} channel and is refused`);
      if (call.kind === 'oneWay') return undefined;
      throw new Error('UNKNOWN_CHANNEL');
    }

    const known = call.channel as keyof PageCallHandlers;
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
      // The cast is safe, because the channel's checks are declared for the arguments of this handler.
      const handler = handlers[known] as (...args: unknown[]) => unknown;
      const answer = requestContext.run(() => handler(...args));
      if (elapsedMs() > longestHoldMs) console.warn(`[bridge] ${channel} held the main process for ${elapsedMs()} ms`);
      return answer instanceof Promise ? answer.catch(fail) : answer;
    } catch (error) {
      return fail(error);
    }
  };
};

/** Returns the arguments that the channel has, and drops any further ones. Throws an error code when an argument is wrong. */
const checkedArguments = (checks: readonly Shape<unknown>[], args: readonly unknown[]): readonly unknown[] => {
  const wrong = checks.findIndex((check, place) => !fits(check, args[place]));
  if (wrong >= 0) throw new Error(`WRONG_ARGUMENT:${wrong + 1}`);
  return args.slice(0, checks.length);
};

const calledMembers = () => {
  const tables: ApiTable[] = [
    ...Object.values(pageApisPublishedFirst),
    ...Object.values(pageApisPublishedLast),
    channelsHiddenFromPage,
  ];
  return tables.flatMap((table) => Object.values(table)).filter(isCalled);
};

const isCalled = (member: ApiMember) => 'takes' in member;

export type PushToWindow = <Channel extends keyof PushPayloads>(
  channel: Channel,
  ...payload: PushPayloads[Channel]
) => boolean | undefined;

/**
 * Sends a message to the page, or drops it if there is no window. Returns false when too many messages already wait for a page
 * that isn't connected.
 */
export const createPushToWindow =
  (window: () => DesktopWindow | null): PushToWindow =>
  (channel, ...payload) =>
    window()?.push(channel, payload);
