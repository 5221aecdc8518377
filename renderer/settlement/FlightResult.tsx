import type { LandingGrade } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { hoursAndMinutes } from '../texts/durations.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { fill, t } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import type { CompleteInfo } from './completedFlightResult.ts';
import { awardedXp } from './flightLogAndLedger.ts';

const LANDING_GRADE_DISPLAY: Readonly<Record<LandingGrade, string>> = {
  Excellent: 'EX',
  Good: 'GD',
  Firm: 'FIRM',
  Hard: 'HARD',
  Severe: 'SEVERE',
  Structural: 'STRUCT',
  Crash: 'CRASH',
};

const Landing = ({ flight, settlement }: CompleteInfo) => {
  const { grade, fpm, isUpward } = flight.landing;
  const reputation = settlement?.reputation_delta ?? 0;
  return (
    <div className={`landing ${grade.toLowerCase()}`}>
      <b>{fpm > 0 || grade === 'Crash' ? LANDING_GRADE_DISPLAY[grade] : t('mas_landing_unmeasured')}</b>
      <span>
        {t('mas_modal_landing')}
        <small>
          {fpm > 0 && `${isUpward ? '+' : ''}${Math.round(fpm)} fpm `}
          {reputation !== 0 && `(${reputation > 0 ? '+' : ''}${reputation.toFixed(1)} ${t('mas_reputation')})`}
        </small>
      </span>
    </div>
  );
};

/**
 * Returns the name of the HR employee whose skill added experience. The server doesn't send Japanese names, so these come from
 * the staff list.
 */
const useSkillSource = (source: ServerSettlement['xp_skill_source']): string => {
  const { employees } = useStaffStore();
  if (!source) return '';
  const known = employees.find(({ employee_id }) => employee_id === source.employee_type_id);
  const name = getEmpName({ ...source, name_jp: known?.name_jp ?? null });
  return name ? ` ${name} · ${t('stf_role_hr')}` : '';
};

/**
 * Returns the factor by which the experience was raised. During an event in the game, the server grants more than `booster` says,
 * so the factor is computed from the bonus.
 */
const boosterFactor = (base: number, bonus: number, booster: number): number =>
  Math.round(base * booster) === base + bonus ? booster : (base + bonus) / base;

/** Shows how the experience adds up. Bonuses of 0 are left out, and without any bonus only the sum is shown. */
const MissionXpBreakdown = ({ flight, settlement }: { readonly settlement: ServerSettlement } & Pick<CompleteInfo, 'flight'>) => {
  const { xp_base = 0, xp_booster_bonus = 0, xp_skill_bonus = 0, player_xp_bonus = 0, xp_skill_source } = settlement;
  const source = useSkillSource(xp_skill_source);
  const mult = boosterFactor(xp_base, xp_booster_bonus, flight.mission.xpBoostMult ?? 1).toFixed(1);
  const pct = Number(((xp_skill_source?.bonus_pct ?? 0) * 100).toFixed(2));
  return (
    <>
      {xp_booster_bonus + xp_skill_bonus + player_xp_bonus > 0 && (
        <FactRow name={t('mas_modal_xp_base')}>{formatNumber(xp_base)} XP</FactRow>
      )}
      {xp_booster_bonus > 0 && (
        <FactRow name={fill(t('mas_modal_xp_boost'), { mult })} className="boost">
          +{formatNumber(xp_booster_bonus)} XP
        </FactRow>
      )}
      {xp_skill_bonus > 0 && (
        <FactRow name={fill(t('mas_modal_xp_skill'), { pct }) + source} className="boost">
          +{formatNumber(xp_skill_bonus)} XP
        </FactRow>
      )}
      {player_xp_bonus > 0 && <FactRow name={t('mas_modal_xp_activity')}>+{formatNumber(player_xp_bonus)} XP</FactRow>}
      <FactRow name={t('mas_modal_xp')} className="xp">
        +{formatNumber(awardedXp(settlement))} XP
      </FactRow>
    </>
  );
};

/** Shows the landing, the experience, the time and the load of a flight. */
export const FlightResult = (info: CompleteInfo) => {
  const { flight, settlement, flightMin } = info;
  const { loadFactor, missionType } = flight.mission;
  const isCargo = missionType === 'Cargo' || missionType === 'Smuggling';
  return (
    <>
      <Landing {...info} />
      <dl className="flight-result">
        {settlement && <MissionXpBreakdown flight={flight} settlement={settlement} />}
        <FactRow name={t('mas_modal_time')}>{hoursAndMinutes(Math.round(flightMin))}</FactRow>
        {settlement && (
          <FactRow name={t(isCargo ? 'mas_ai_summary_cargo' : 'mas_ai_summary_pax')}>
            {loadFactor !== undefined && loadFactor >= 0 && loadFactor <= 1 ? `${Math.round(loadFactor * 100)}%` : '—'}
          </FactRow>
        )}
      </dl>
    </>
  );
};
