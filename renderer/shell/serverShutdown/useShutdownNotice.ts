/** Follows an announced shutdown of the server, and decides whether its notice is shown or was already closed by the player. */
import { useEffect, useState } from 'react';
import type { MaintenanceState } from '../../../bridge/serverShutdownAndFlightPay.ts';
import { nullOr, number } from '../../../rules/valueShapes.ts';
import { drawWhileSeen } from '../../attention.ts';
import { keepNoticesAcrossReload, readNoticesAfterReload } from '../../state/noticesKeptAcrossReload.ts';
import { followShutdown } from '../../state/serverShutdown.ts';

const COUNTDOWN_MS = 250;
/** The key under which closed notices are remembered. Entering the game reloads the page, and would show them again. */
const closedKey = 'wl_shutdown_closed';

interface Received {
  readonly state: MaintenanceState;
  /** When the state arrived, by `performance.now()`, which doesn't jump when the system time is changed. */
  readonly at: number;
}

export const secondsLeft = ({ remainingMs }: MaintenanceState, passedMs: number): number =>
  Math.max(0, Math.ceil((remainingMs - passedMs) / 1000));

/** Whether the state only reports the settlement of a flight that an earlier shutdown ended. */
export const isReportOfEarlierShutdown = ({ notice, result }: MaintenanceState): boolean => !notice && result?.kind === 'mission';

export const isFlightSettlementFinished = ({ phase }: MaintenanceState): boolean => phase === 'complete' || phase === 'closing';

/** Whether the notice stays until the player closes it. Otherwise the program soon quits by itself. */
export const doesNoticeStayOpen = (state: MaintenanceState): boolean =>
  isReportOfEarlierShutdown(state) || (state.cancelled && isFlightSettlementFinished(state));

export const isNoticeShown = (state: MaintenanceState, acknowledged: number | null, dismissed: number | null): boolean => {
  const { notice, phase, sequence } = state;
  if (doesNoticeStayOpen(state)) return dismissed !== sequence && (notice !== null || isReportOfEarlierShutdown(state));
  if (!notice || phase === 'scheduled') return false;
  return phase !== 'announcing' || acknowledged !== notice.revision;
};

export const useShutdownNotice = () => {
  const [received, setReceived] = useState<Received | null>(null);
  const [now, setNow] = useState(0);
  const [closed, setClosed] = useState(() => readNoticesAfterReload(closedKey, nullOr(number)));
  const [acknowledged = null, dismissed = null] = closed;
  const close = (revision: number | null, sequence: number | null): void => {
    keepNoticesAcrossReload(closedKey, [revision, sequence]);
    setClosed([revision, sequence]);
  };

  useEffect(() => {
    return followShutdown((state) => {
      const at = performance.now();
      setNow(at);
      setReceived({ state, at });
    });
  }, []);

  const state = received && isNoticeShown(received.state, acknowledged, dismissed) ? received.state : null;
  const isCounting = state?.phase === 'announcing';
  useEffect(() => {
    if (!isCounting) return undefined;
    return drawWhileSeen(COUNTDOWN_MS, () => setNow(performance.now()));
  }, [isCounting]);

  return {
    /** Null while there is nothing to show. */
    state,
    seconds: received ? secondsLeft(received.state, now - received.at) : 0,
    /** Hides the notice for the rest of the countdown, unless the server changes its announcement. */
    acknowledge: () => close(state?.notice?.revision ?? null, dismissed),
    /** Hides the notice until anything about the shutdown changes. */
    dismiss: () => close(acknowledged, state?.sequence ?? null),
  };
};
