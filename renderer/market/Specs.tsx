import { getMaintenanceIntervalHours } from '../../rules/fleet/maintenanceInterval.ts';
import { hasCargoCapacity, hasPassengerCapacity } from '../../rules/missions/capacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { dollars, grouped } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { Fact } from '../widgets/Fact.tsx';
import { formatCargo } from './amounts.ts';

/** Shows the technical data and running costs of an aircraft type. */
export const Specs = ({ aircraft }: { readonly aircraft: CatalogueAircraft }) => (
  <dl className="specs">
    <Fact name={t('mkt_spec_range')}>{aircraft.range_nm === null ? '—' : `✈ ${grouped(aircraft.range_nm)} nm`}</Fact>
    <Fact name={t('mkt_spec_speed')}>{aircraft.cruise_speed_kts ?? '—'} kts</Fact>
    {hasPassengerCapacity(aircraft) && <Fact name={t('mkt_spec_pax')}>{aircraft.max_pax}</Fact>}
    {hasCargoCapacity(aircraft) && <Fact name={t('mkt_spec_cargo')}>{formatCargo(aircraft.cargo_capacity_kg ?? 0)}</Fact>}
    <Fact name={t('mkt_spec_fuel_burn')}>{aircraft.fuel_burn_lph === null ? '—' : grouped(aircraft.fuel_burn_lph)} L/h</Fact>
    <Fact name={t('mkt_spec_crew')}>
      {aircraft.crew_required ?? 1}
      {t('hgr_unit_person')}
    </Fact>
    {aircraft.total_life_hours !== null && <Fact name={t('mkt_spec_life')}>{grouped(aircraft.total_life_hours)}h</Fact>}
    {aircraft.maintenance_cost !== null && (
      <>
        <Fact name={t('mkt_spec_maint_int')}>{getMaintenanceIntervalHours(aircraft.category)}h</Fact>
        <Fact name={t('mkt_spec_maint_cost')}>{dollars(aircraft.maintenance_cost)}</Fact>
      </>
    )}
  </dl>
);
