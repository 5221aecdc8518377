/** Keeps the faults that a tester has ordered: the next requests are then cut off, refused or delayed. */
import { Refusal } from '../refusals.ts';

interface Order {
  /** The path of the requests, or its beginning. */
  readonly path: string;
  /** How many requests the fault hits. The default is one. */
  readonly count?: number;
  /** The player whose requests are hit. If this is missing, all players' requests are hit. */
  readonly google_sub?: string;
}

type Fault = Order &
  (
    | { readonly kind: 'drop' }
    | {
        readonly kind: 'refuse';
        readonly status?: number;
        readonly code?: string;
        /** Imitates a refusal by the game's rules, such as "INSUFFICIENT_FUNDS". `code` is then "CONFLICT" by default. */
        readonly inner_code?: string;
        readonly retryable?: boolean;
      }
    | { readonly kind: 'delay'; readonly ms: number; readonly after_apply?: boolean }
  );

type FaultOf<Kind extends Fault['kind']> = Extract<Fault, { kind: Kind }>;

export const createDeliberateRequestFaults = () => {
  const waiting = new Set<{ fault: Fault; left: number }>();
  let offline = false;
  return {
    isOffline: (): boolean => offline,
    setOffline: (on: boolean): void => {
      offline = on;
    },
    order: (fault: Fault): void => void waiting.add({ fault, left: fault.count ?? 1 }),
    clear: (): void => waiting.clear(),
    /** Returns the oldest waiting fault of this kind for the request, and counts it as used. */
    take: <Kind extends Fault['kind']>(kind: Kind, path: string, googleSub: string | null): FaultOf<Kind> | null => {
      for (const entry of waiting) {
        const { fault } = entry;
        if (fault.kind !== kind || !path.startsWith(fault.path)) continue;
        if (fault.google_sub && fault.google_sub !== googleSub) continue;
        entry.left -= 1;
        if (entry.left <= 0) waiting.delete(entry);
        return fault as FaultOf<Kind>;
      }
      return null;
    },
  };
};

export type DeliberateRequestFaults = ReturnType<typeof createDeliberateRequestFaults>;

export const createTestRefusal = (fault: FaultOf<'refuse'>): Refusal => {
  const {
    inner_code,
    retryable = false,
    status = inner_code ? 409 : 400,
    code = inner_code ? 'CONFLICT' : 'INVALID_REQUEST',
  } = fault;
  return new Refusal(status, code, inner_code ? JSON.stringify({ code: inner_code }) : code, retryable);
};
