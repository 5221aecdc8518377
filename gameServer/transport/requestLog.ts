/** Keeps the last requests, so that a tester can see what the client has done. */

export interface LoggedRequest {
  readonly time: string;
  readonly method: string;
  readonly path: string;
  readonly google_sub: string | null;
  readonly request_id: string | null;
  readonly replayed: boolean;
  /** The HTTP status of the answer. Null when the connection was cut. */
  readonly status: number | null;
  /** The code of a refusal, such as "INSUFFICIENT_FUNDS". Null for a success. */
  readonly code: string | null;
  /** Earlier failures that the client has reported with this request. */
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
