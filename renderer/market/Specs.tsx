import type { ReactNode } from 'react';
import { getMaintenanceIntervalHours } from '../../rules/fleet/maintenanceInterval.ts';
import { hasCargoCapacity, hasPassengerCapacity } from '../../rules/missions/capacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { dollars, grouped } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { formatCargo } from './amounts.ts';

const Spec = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
);

/** All measures of a type. */
export const Specs = ({ aircraft }: { readonly aircraft: CatalogueAircraft }) => (
  <dl className="specs">
    <Spec label={t('mkt_spec_range')}>{aircraft.range_nm === null ? '—' : `✈ ${grouped(aircraft.range_nm)} nm`}</Spec>
    <Spec label={t('mkt_spec_speed')}>{aircraft.cruise_speed_kts ?? '—'} kts</Spec>
    {hasPassengerCapacity(aircraft) && <Spec label={t('mkt_spec_pax')}>{aircraft.max_pax}</Spec>}
    {hasCargoCapacity(aircraft) && <Spec label={t('mkt_spec_cargo')}>{formatCargo(aircraft.cargo_capacity_kg ?? 0)}</Spec>}
    <Spec label={t('mkt_spec_fuel_burn')}>{aircraft.fuel_burn_lph === null ? '—' : grouped(aircraft.fuel_burn_lph)} L/h</Spec>
    <Spec label={t('mkt_spec_crew')}>
      {aircraft.crew_required ?? 1}
      {t('hgr_unit_person')}
    </Spec>
    {aircraft.total_life_hours !== null && <Spec label={t('mkt_spec_life')}>{grouped(aircraft.total_life_hours)}h</Spec>}
    {aircraft.maintenance_cost !== null && (
      <>
        <Spec label={t('mkt_spec_maint_int')}>{getMaintenanceIntervalHours(aircraft.category)}h</Spec>
        <Spec label={t('mkt_spec_maint_cost')}>{dollars(aircraft.maintenance_cost)}</Spec>
      </>
    )}
  </dl>
);
