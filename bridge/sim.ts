/**
 * Passes the simulator's messages on to the page, reduced to the part that the page needs. A page that has just loaded should
 * subscribe before it asks for the current state. Otherwise it could miss a change.
 */
import type { AirportFacilityResult, FlightData, SimCrashSignal, SimFlightState } from '../rules/records/telemetry.ts';
import { number, text } from './checks.ts';
import { answersWith, carriesPayload, noArguments, push, request, takesArguments } from './table.ts';

const news = <Channel extends string>(channel: Channel) => push(channel, carriesPayload<[message: object]>(), () => []);

export const simAPI = {
  onBridgeConnected: push('sim:bridge:connected', carriesPayload<[]>()),
  onBridgeDisconnected: push('sim:bridge:disconnected', carriesPayload<[]>()),
  onSimConnected: news('sim:simConnected'),
  onSimDisconnected: news('sim:simDisconnected'),
  onFlightData: push(
    'sim:flightData',
    carriesPayload<[message: { readonly data: FlightData }]>(),
    ({ data }): [sample: FlightData] => [data],
  ),
  onSimCrash: push(
    'sim:simCrash',
    carriesPayload<[message: { readonly data: SimCrashSignal }]>(),
    ({ data }): [signal: SimCrashSignal] => [data],
  ),
  onSimSessionStarted: news('sim:simSessionStarted'),
  onSimSessionEnded: news('sim:simSessionEnded'),
  /** The simulator is paused when `flags` is above 0. */
  onSimPauseEx1: push(
    'sim:simPauseEx1',
    carriesPayload<[message: { readonly value: number }]>(),
    ({ value }): [flags: number] => [value],
  ),
  /** `state` is 1 while a flight runs in the simulator. */
  onSimState: push('sim:simState', carriesPayload<[message: { readonly value: number }]>(), ({ value }): [state: number] => [
    value,
  ]),

  /** Returns whether the simulator is connected, or null when the backend hasn't reported that yet. */
  getCurrentStatus: request('sim:get-current-status', noArguments, answersWith<boolean | null>()),
  getCurrentFlightState: request('sim:get-current-flight-state', noArguments, answersWith<SimFlightState>()),
  getAirportFacility: request(
    'sim:get-airport-facility',
    takesArguments<[icao: string]>(text),
    answersWith<AirportFacilityResult>(),
  ),
  /** Sets the time between two samples, in milliseconds. */
  setPollRate: request('sim:set-poll-rate', takesArguments<[ms: number]>(number), answersWith<true>()),
} as const;
