import { type FormEvent, useState } from 'react';
import { canStartManualFerry } from '../../rules/fleet/ferry.ts';
import { remainingAndTotalLifeHours } from '../market/own/ownAircraft.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAircraftCatalogue } from '../state/referenceData.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { toCapitalLetters } from '../widgets/capitalLetters.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { FactRow } from '../widgets/FactRow.tsx';
import './aircraftDetail.css';
import { getStatusText, StatusChip } from './AircraftActivity.tsx';
import { AssignedCrew } from './AssignedCrew.tsx';
import { useOwnedAircraftFacts } from './aircraftCrewAndMaintenance.ts';
import { useAircraftLocation } from './aircraftLocation.ts';
import { Gauge } from './Gauge.tsx';
import { openHangarDialog, showAircraftDetails } from './hangarStore.ts';

const REGISTRATION_LENGTH = 12;

const Registration = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const { id, registration, reg, reg_country, reg_date } = aircraft;
  const [input, setInput] = useState(registration || reg || '');
  const [isSaved, setIsSaved] = useState(false);
  const mark = toCapitalLetters(input);
  // The save can't hold two aircraft with the same registration.
  const isTaken = usePlayerStore(({ aircraft: fleet }) => fleet.some((each) => each.id !== id && each.registration === mark));
  const save = (event: FormEvent) => {
    event.preventDefault();
    if (!mark || isTaken) return;
    const today = new Date().toISOString().slice(0, 10);
    usePlayerStore.getState().patchAircraftRegistration(id, mark, reg_country ?? '', reg_date ?? today);
    setIsSaved(true);
  };
  return (
    <form className="registration" onSubmit={save}>
      <label>
        {t('hgr_detail_reg')}
        <input
          className="in-capitals"
          maxLength={REGISTRATION_LENGTH}
          placeholder={t('hgr_detail_reg_ph')}
          value={input}
          onChange={({ target }) => {
            setInput(target.value);
            setIsSaved(false);
          }}
        />
      </label>
      <button type="submit" className="quiet" disabled={!mark || isTaken}>
        {t(isSaved ? 'hgr_detail_saved' : 'hgr_detail_save')}
      </button>
      {isTaken && (
        <span className="error" role="alert">
          {t('hgr_detail_reg_taken')}
        </span>
      )}
      {!isTaken && reg_country && (
        <small>{fill(t('hgr_detail_reg_meta'), { c: reg_country, d: reg_date?.slice(0, 10) ?? '—' })}</small>
      )}
    </form>
  );
};

const withUnit = (value: number | null | undefined, unit: string): string =>
  value === null || value === undefined ? '—' : `${formatNumber(value)}${unit}`;

const Figures = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const type = useAircraftCatalogue(({ types }) => types?.find(({ aircraft_id }) => aircraft_id === aircraft.aircraft_id));
  const person = t('hgr_unit_person');
  const figures = [
    [t('mkt_spec_speed'), withUnit(type?.cruise_speed_kts, ' kts')],
    [t('hgr_detail_range'), withUnit(aircraft.range, ' NM')],
    [t('hgr_detail_ceiling'), withUnit(type?.service_ceiling_ft, ' ft')],
    [t('hgr_detail_crew'), withUnit(aircraft.crew_required, person)],
    [t('hgr_detail_pax'), withUnit(aircraft.max_pax, person)],
    [t('hgr_detail_cargo'), withUnit(aircraft.cargo_capacity_kg, ' kg')],
    ['Hobbs', `${aircraft.hobbs_hours.toFixed(1)} h`],
    [t('hgr_detail_missions'), withUnit(aircraft.mission_count, t('hgr_unit_times'))],
  ] as const;
  return (
    <dl>
      {figures.map(([label, value]) => (
        <FactRow key={label} name={label}>
          {value}
        </FactRow>
      ))}
    </dl>
  );
};

interface BarProps {
  readonly label: string;
  readonly tip: string;
  readonly value: string;
  /** How full the bar is, from 0 to 1. */
  readonly share: number;
  /** The lowest `share` that is coloured as fair, and the lowest that is coloured as good. */
  readonly bounds: readonly [fair: number, good: number];
}

const Bar = ({ label, tip, value, share, bounds: [fair, good] }: BarProps) => (
  <div className={`bar ${share >= good ? 'good' : share >= fair ? 'fair' : 'poor'}`} title={tip}>
    <span>{label}</span>
    <b>{value}</b>
    <Gauge share={share} />
  </div>
);

const Bars = ({
  aircraft,
  maintenance,
}: Pick<ReturnType<typeof useOwnedAircraftFacts>, 'maintenance'> & { readonly aircraft: OwnedAircraft }) => {
  const { left, whole } = remainingAndTotalLifeHours(aircraft);
  const { usedH, intervalH, pct, overdue } = maintenance;
  const used = fill(t('hgr_detail_used'), { h: Math.round(usedH), total: intervalH });
  return (
    <div className="bars">
      {aircraft.remaining_life_hours !== null && (
        <Bar
          label={t('hgr_detail_life')}
          tip={t('hgr_detail_life_tip')}
          value={`${Math.round(left)}h / ${Math.round(whole)}h`}
          share={whole > 0 ? left / whole : 1}
          bounds={[0.3, 0.6]}
        />
      )}
      <Bar
        label={t('hgr_detail_maint')}
        tip={t('hgr_detail_maint_tip')}
        value={overdue ? `⚠ ${used}` : used}
        share={pct / 100}
        bounds={[0.2001, 0.5001]}
      />
    </div>
  );
};

export const AircraftDetail = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const facts = useOwnedAircraftFacts(aircraft);
  const location = useAircraftLocation(aircraft, facts);
  const { isOnAir, isPlayers, isOverdue } = facts;
  const close = () => showAircraftDetails(null);
  return (
    <Dialog label={aircraft.name} className="aircraft-detail" onDismiss={close}>
      <header>
        <h2>{aircraft.name}</h2>
        <span className="chip">{aircraft.category}</span>
        <small>{aircraft.short_name}</small>
        {!isPlayers && (
          <button
            type="button"
            className="act"
            disabled={!canStartManualFerry(aircraft, isOnAir, isOverdue)}
            onClick={() => openHangarDialog({ kind: 'ferry', aircraftId: aircraft.id })}
          >
            Ferry
          </button>
        )}
        <CloseButton aria-label={t('hgr_cancel')} onClick={close} />
      </header>
      <div className="halves">
        <section className="whereabouts">
          {aircraft.image.startsWith('/') ? <img src={aircraft.image} alt="" /> : <b>{aircraft.image || '✈'}</b>}
          <small>{t(isOnAir ? 'hgr_detail_est_loc' : 'hgr_detail_cur_loc')}</small>
          <p>{location}</p>
          <StatusChip status={isOnAir ? '미션중' : aircraft.status}>
            ● {isOnAir ? `✈ ${t('hgr_tab_onair')}` : getStatusText(aircraft.status)}
          </StatusChip>
        </section>
        <section>
          <Registration aircraft={aircraft} />
          <Figures aircraft={aircraft} />
          <Bars aircraft={aircraft} maintenance={facts.maintenance} />
        </section>
      </div>
      <AssignedCrew aircraft={aircraft} employees={facts.employees} isPlayers={isPlayers} />
    </Dialog>
  );
};
