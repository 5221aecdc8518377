import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { getReputationGrade, REPUTATION_COLORS } from '../../../rules/company/reputation.ts';
import type { LiveFlightDetails, LiveFlightRoute, LiveUser } from '../../../rules/records/messagesAboutOtherPlayers.ts';
import { GradeBadge } from '../../characters/GradeBadge.tsx';
import { tierStars } from '../../looks/employeeGradeColours.ts';
import { useAirport } from '../../state/referenceData.ts';
import { dollars } from '../../texts/amounts.ts';
import { MISSION_LABELS } from '../../texts/missionNames.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { useAsyncResult } from '../../widgets/useAsyncResult.ts';
import { translatePilotName } from './pilotNames.ts';
import './flightCard.css';

type Copilot = NonNullable<LiveFlightDetails['copilot']>;

const Level = ({ level }: { readonly level: number | null | undefined }) => (level ? <small>(Lv.{level})</small> : null);

const CopilotLine = ({ copilot }: { readonly copilot: Copilot }) => {
  const { name, grade, level, enhancement_tier = 0 } = copilot;
  const ownName = useAsyncResult(() => translatePilotName(name), [name], null, '[map] no name of the copilot:');
  return (
    <span>
      <abbr title={t('map_live_copilot')}>FO.</abbr> {ownName ?? name} <GradeBadge employee={{ grade, enhancement_tier: 0 }} />
      {enhancement_tier > 0 && <b className="stars"> {tierStars(enhancement_tier)}</b>} <Level level={level} />
    </span>
  );
};

const End = ({ label, icao }: { readonly label: TextKey; readonly icao: string }) => {
  const airport = useAirport(icao);
  return (
    <div>
      <small>{t(label)}</small>
      <b>{msfsAirportCode(icao)}</b>
      {airport && <span>{airport.name}</span>}
      <small>{[airport?.municipality, airport?.iso_country].filter(Boolean).join(', ')}</small>
    </div>
  );
};

interface MissionProps {
  readonly route: LiveFlightRoute | null;
  readonly details: LiveFlightDetails | null;
}

const Mission = ({ route, details }: MissionProps) => (
  <section>
    <p>
      <small>{t('map_live_mission')}</small>
      {details && (
        <>
          <span className={`source ${details.source}`}>
            {t(details.source === 'global' ? 'cmp_tab_competitive' : 'cmp_tab_general')}
          </span>
          {t(MISSION_LABELS[details.mission_type])}
        </>
      )}
    </p>
    {route && (
      <div className="route-ends">
        <End label="mas_depart" icao={route.dep_icao} />
        <i>→</i>
        <End label="mas_arrive" icao={route.arr_icao} />
      </div>
    )}
    <p className="reward">
      <small>{t('map_live_reward')}</small>
      <b>{typeof details?.listed_reward === 'number' ? dollars(details.listed_reward) : t('map_live_unknown')}</b>
    </p>
  </section>
);

const Hub = ({ icao }: { readonly icao: string }) => (
  <p>
    <small>{t('map_live_hub')}</small>
    <b>{msfsAirportCode(icao)}</b> {useAirport(icao)?.name}
  </p>
);

type Shown = Pick<LiveUser, 'company_name' | 'captain_name' | 'aircraft_name' | 'reputation' | 'hub_icao' | 'route' | 'details'>;

const Company = ({ company_name, reputation }: Pick<Shown, 'company_name' | 'reputation'>) => {
  const unknown = t('map_live_unknown');
  // Companies can have the same name. The tag at the end of the name, such as "#1A2B", tells them apart.
  const [, name = company_name || unknown, tag] = /^(.*)(#[0-9A-Z]{4})$/.exec(company_name ?? '') ?? [];
  const grade = reputation !== null && getReputationGrade(reputation);
  return (
    <header>
      <h2 aria-label={t('map_live_company')} title={company_name ?? unknown}>
        {name}
        {tag && <small>{tag}</small>}
      </h2>
      {grade && (
        <span className="reputation" title={t('cp_reputation_lbl')} style={{ background: REPUTATION_COLORS[grade] }}>
          <b>{grade}</b> {Math.round(reputation ?? 0)}
        </span>
      )}
    </header>
  );
};

/** Shows a flight as other players see it: the company, the crew, the aircraft, the route and the pay. */
export const FlightCard = ({ flight }: { readonly flight: Shown }) => {
  const { captain_name, aircraft_name, hub_icao, route, details } = flight;
  const unknown = t('map_live_unknown');
  return (
    <article className="live-card">
      <Company {...flight} />
      <p>
        <span>
          <abbr title={t('map_live_captain')}>CAPT.</abbr> {captain_name || unknown} <Level level={details?.captain_level} />
        </span>
        {details?.copilot && (
          <>
            <i aria-hidden>/</i> <CopilotLine copilot={details.copilot} />
          </>
        )}
      </p>
      <p>
        <small>{t('map_live_aircraft')}</small>
        {aircraft_name || unknown}
      </p>
      {hub_icao && <Hub icao={hub_icao} />}
      {(route || details) && <Mission route={route} details={details} />}
    </article>
  );
};
