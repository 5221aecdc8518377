/**
 * Reports arrivals to the server as soon as they are due, while the hangar is open. Without this, an aircraft could land up to
 * half a minute late.
 */
import { useEffect } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { findArrivalTimeAtHub } from '../../rules/fleet/aircraftActions.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import { isAircraftUnknownToServer } from '../state/aircraftUnknownToServer.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { onFleetChange, usePlayerStore } from '../state/playerStore.ts';
import { fill, t } from '../texts/texts.ts';
import { runWhenDue } from '../time/runWhenDue.ts';
import { confirmTransitArrival } from './fleetActions.ts';
import { showToast } from './hangarStore.ts';

/** How long to wait before an arrival is reported again, if the server hasn't confirmed it. */
const RETRY_MS = 10_000;

const land = async (aircraft: OwnedAircraft, toIcao: string, etaIso: string): Promise<boolean> => {
  const hasArrived = await confirmTransitArrival(aircraft.id, toIcao, etaIso);
  if (hasArrived) {
    const isHome = findArrivalTimeAtHub(aircraft) !== null;
    const name = aircraft.short_name || aircraft.name || t('hgr_default_ac_name');
    showToast(fill(t(isHome ? 'hgr_toast_hub_arrived' : 'hgr_ferry_arrived'), { name, icao: msfsAirportCode(toIcao) }), '✅');
  }
  return hasArrived;
};

export const reportDueArrivals = (): (() => void) => {
  /** For each flight, the earliest time at which its arrival can be reported again. */
  const askAgainAt = new Map<string, number>();
  const look = (now: ServerMs) => {
    const { aircraft: fleet, hubIcaos } = usePlayerStore.getState();
    const [hub] = hubIcaos;
    let next = Number.POSITIVE_INFINITY;
    for (const aircraft of fleet) {
      const to = aircraft.transit_to_icao ?? (isAircraftUnknownToServer(aircraft) ? hub : null);
      const eta = aircraft.transit_eta ?? aircraft.ferry_eta ?? aircraft.hub_move_eta;
      if (!to || !eta) continue;
      const flight = `${aircraft.id} ${eta}`;
      const dueAt = Math.max(parseServerTimeMs(eta) || 0, askAgainAt.get(flight) ?? 0);
      if (dueAt <= now) {
        askAgainAt.set(flight, now + RETRY_MS);
        void land(aircraft, to, eta);
      }
      next = Math.min(next, dueAt > now ? dueAt : now + RETRY_MS);
    }
    return next;
  };
  return runWhenDue(look, [onFleetChange]);
};

export const useArrivalReportsToServer = (): void => useEffect(reportDueArrivals, []);
