/** What is needed of services that are still to come. To build one, take it out here and pass the real one. */

export const laterServices = {
  onMaintenance: (): void => undefined,
  notifyClientBelowMinimum: (): void => undefined,
  recheckUpdate: async (): Promise<void> => undefined,
  /** The event socket: connected while the save is what the server says. Both may be called when nothing is left to do. */
  connectEvents: (): void => undefined,
  disconnectEvents: (): void => undefined,

  livePositionPublisher: { handleTelemetry: (): void => undefined, telemetryUnavailable: (): void => undefined },

  maintenanceWritesFrozen: (): boolean => false,
  /** The offer token of the mission that a server maintenance has settled. */
  maintenanceRetiredToken: (): string | null => null,
  /** Which aircraft of the catalogue flies in the simulator. Without a match the id is empty. */
  matchAircraftAtcType: (): { readonly aircraft_id: string } => ({ aircraft_id: '' }),
};
