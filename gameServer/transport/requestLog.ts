/** The last requests, for whoever wonders what the client did. */

export interface LoggedRequest {
  readonly time: string;
  readonly method: string;
  readonly path: string;
  readonly google_sub: string | null;
  readonly request_id: string | null;
  readonly replayed: boolean;
  /** Null when the connection was cut. */
  readonly status: number | null;
  /** Of a refusal; for one of the game's rules, their own code. */
  readonly code: string | null;
  /** What the client reported of earlier failures. */
  readonly failure_reports: readonly unknown[];
}

const LENGTH = 500;

export const createRequestLog = () => {
  const entries: LoggedRequest[] = [];
  return {
    add: (entry: LoggedRequest): void => {
      entries.push(entry);
      if (entries.length > LENGTH) entries.shift();
    },
    lastCaller: (): string | null => entries.findLast(({ google_sub }) => google_sub !== null)?.google_sub ?? null,
    read: (): readonly LoggedRequest[] => [...entries],
  };
};

export type RequestLog = ReturnType<typeof createRequestLog>;
