import { getMaintenanceIntervalHours } from '../../rules/fleet/maintenanceInterval.ts';
import { hasCargoCapacity, hasPassengerCapacity } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import { formatCargo } from './aircraftKeyFigures.ts';

/** Shows the technical data and running costs of an aircraft type. */
export const AircraftSpecs = ({ aircraft }: { readonly aircraft: CatalogueAircraft }) => (
  <dl className="specs">
    <FactRow name={t('mkt_spec_range')}>{aircraft.range_nm === null ? '—' : `✈ ${formatNumber(aircraft.range_nm)} nm`}</FactRow>
    <FactRow name={t('mkt_spec_speed')}>{aircraft.cruise_speed_kts ?? '—'} kts</FactRow>
    {hasPassengerCapacity(aircraft) && <FactRow name={t('mkt_spec_pax')}>{aircraft.max_pax}</FactRow>}
    {hasCargoCapacity(aircraft) && <FactRow name={t('mkt_spec_cargo')}>{formatCargo(aircraft.cargo_capacity_kg ?? 0)}</FactRow>}
    <FactRow name={t('mkt_spec_fuel_burn')}>
      {aircraft.fuel_burn_lph === null ? '—' : formatNumber(aircraft.fuel_burn_lph)} L/h
    </FactRow>
    <FactRow name={t('mkt_spec_crew')}>
      {aircraft.crew_required ?? 1}
      {t('hgr_unit_person')}
    </FactRow>
    {aircraft.total_life_hours !== null && (
      <FactRow name={t('mkt_spec_life')}>{formatNumber(aircraft.total_life_hours)}h</FactRow>
    )}
    {aircraft.maintenance_cost !== null && (
      <>
        <FactRow name={t('mkt_spec_maint_int')}>{getMaintenanceIntervalHours(aircraft.category)}h</FactRow>
        <FactRow name={t('mkt_spec_maint_cost')}>{dollars(aircraft.maintenance_cost)}</FactRow>
      </>
    )}
  </dl>
);
