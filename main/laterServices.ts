/** What is needed of services that are still to come. To build one, take it out here and pass the real one. */

export const laterServices = {
  /** Which aircraft of the catalogue flies in the simulator. Without a match both are empty. */
  matchAircraftAtcType: (): { readonly aircraft_id: string; readonly display_name: string } => ({
    aircraft_id: '',
    display_name: '',
  }),
};
