import type { OwnedAircraft } from '../../state/ownedAircraft.ts';

export const formatAircraftName = ({ short_name, name, registration, aircraft_id }: OwnedAircraft): string =>
  `${short_name || name} (${registration || aircraft_id})`;
