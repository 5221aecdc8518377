/** The names and descriptions that the simulator gives for an aircraft. */
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { FlightData } from '../../rules/records/simulatorMessages.ts';

export type AircraftIdentity = Pick<FlightData, 'title' | 'atcType' | 'atcModel' | 'liveryName' | 'liveryFolder'>;

/**
 * A missing manufacturer is replaced by the display name. In the folder name, each run of other
 * characters becomes one hyphen, so "Factory White" gives "factory-white". Accented letters are
 * replaced too.
 */
export const aircraftIdentityOf = (
  { display_name, manufacturer, short_name }: CatalogueAircraft,
  liveryName = 'Factory White',
): AircraftIdentity => ({
  title: display_name,
  atcType: manufacturer ?? display_name,
  atcModel: short_name,
  liveryName,
  liveryFolder: liveryName.toLowerCase().replace(/[^a-z0-9]+/g, '-'),
});
