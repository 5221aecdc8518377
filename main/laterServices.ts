/** What is needed of services that are still to come. To build one, take it out here and pass the real one. */

export const laterServices = {
  /** The event socket: connected while the save is what the server says. Both may be called when nothing is left to do. */
  connectEvents: (): void => undefined,
  disconnectEvents: (): void => undefined,

  livePositionPublisher: { handleTelemetry: (): void => undefined, telemetryUnavailable: (): void => undefined },

  /** Which aircraft of the catalogue flies in the simulator. Without a match the id is empty. */
  matchAircraftAtcType: (): { readonly aircraft_id: string } => ({ aircraft_id: '' }),
};
