import type { OwnedAircraft } from '../../state/ownedAircraft.ts';

export const nameAircraft = ({ short_name, name, registration, aircraft_id }: OwnedAircraft): string =>
  `${short_name || name} (${registration || aircraft_id})`;
