/** The simulator link. */
import { number, text } from './checks.ts';
import { answers, carries, none, push, request, takes } from './table.ts';

/** The backend's whole message, as the pushes of this object carry it. */
export interface SimMessage<Data = unknown, Value = unknown> {
  readonly type: string;
  readonly data?: Data;
  readonly value?: Value;
  readonly trace?: unknown;
}

const bare = carries<[message: SimMessage]>();
const nothing = (): [] => [];

export const simAPI = {
  onBridgeConnected: push('sim:bridge:connected', carries<[]>()),
  onBridgeDisconnected: push('sim:bridge:disconnected', carries<[]>()),
  onSimConnected: push('sim:simConnected', bare, nothing),
  onSimDisconnected: push('sim:simDisconnected', bare, nothing),
  onFlightData: push('sim:flightData', carries<[message: SimMessage]>(), (message) => [message.data]),
  onSimCrash: push('sim:simCrash', carries<[message: SimMessage]>(), (message) => [message.data]),
  onSimSessionStarted: push('sim:simSessionStarted', bare, nothing),
  onSimSessionEnded: push('sim:simSessionEnded', bare, nothing),
  onSimPauseEx1: push('sim:simPauseEx1', carries<[message: SimMessage<unknown, number>]>(), (message) => [message.value]),
  onSimState: push('sim:simState', carries<[message: SimMessage<unknown, number>]>(), (message) => [message.value]),
  getCurrentStatus: request('sim:get-current-status', none, answers<boolean | null>()),
  getCurrentFlightState: request('sim:get-current-flight-state', none, answers<unknown>()),
  getAirportFacility: request('sim:get-airport-facility', takes<[icao: string]>(text), answers<unknown>()),
  setPollRate: request('sim:set-poll-rate', takes<[ms: number]>(number), answers<true>()),
} as const;
