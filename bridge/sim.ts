/**
 * The simulator link. Its pushes carry the backend's whole message; the page gets the part it needs. A
 * page that has just loaded subscribes first and then asks what it has missed.
 */
import type { AirportFacilityResult, FlightData, SimCrashSignal, SimFlightState } from '../rules/records/telemetry.ts';
import { number, text } from './checks.ts';
import { answers, carries, none, push, request, takes } from './table.ts';

const news = <Channel extends string>(channel: Channel) => push(channel, carries<[message: object]>(), () => []);

export const simAPI = {
  onBridgeConnected: push('sim:bridge:connected', carries<[]>()),
  onBridgeDisconnected: push('sim:bridge:disconnected', carries<[]>()),
  onSimConnected: news('sim:simConnected'),
  onSimDisconnected: news('sim:simDisconnected'),
  onFlightData: push('sim:flightData', carries<[message: { readonly data: FlightData }]>(), ({ data }): [sample: FlightData] => [
    data,
  ]),
  onSimCrash: push(
    'sim:simCrash',
    carries<[message: { readonly data: SimCrashSignal }]>(),
    ({ data }): [signal: SimCrashSignal] => [data],
  ),
  onSimSessionStarted: news('sim:simSessionStarted'),
  onSimSessionEnded: news('sim:simSessionEnded'),
  /** Above 0 the simulator is paused. */
  onSimPauseEx1: push('sim:simPauseEx1', carries<[message: { readonly value: number }]>(), ({ value }): [flags: number] => [
    value,
  ]),
  /** 1 while a flight runs. */
  onSimState: push('sim:simState', carries<[message: { readonly value: number }]>(), ({ value }): [state: number] => [value]),

  /** Whether the simulator is connected; null until the backend has said so. */
  getCurrentStatus: request('sim:get-current-status', none, answers<boolean | null>()),
  getCurrentFlightState: request('sim:get-current-flight-state', none, answers<SimFlightState>()),
  getAirportFacility: request('sim:get-airport-facility', takes<[icao: string]>(text), answers<AirportFacilityResult>()),
  /** Milliseconds between two samples. */
  setPollRate: request('sim:set-poll-rate', takes<[ms: number]>(number), answers<true>()),
} as const;
