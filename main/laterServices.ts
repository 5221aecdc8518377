/** What is needed of services that are still to come. To build one, take it out here and pass the real one. */

export const laterServices = {
  onMaintenance: (): void => undefined,
  notifyClientBelowMinimum: (): void => undefined,
  recheckUpdate: async (): Promise<void> => undefined,
  /** The event socket: connected while the save is what the server says. Both may be called when nothing is left to do. */
  connectEvents: (): void => undefined,
  disconnectEvents: (): void => undefined,

  /** Of the flight: whether a crash that the simulator reports counts, and whether one is stored. */
  recordSimulatorCrash: (): undefined => undefined,
  storedFlightCrashed: (): boolean => false,
  livePositionPublisher: { handleTelemetry: (): void => undefined, telemetryUnavailable: (): void => undefined },

  maintenanceWritesFrozen: (): boolean => false,
};
