import { RATING_EFFECTIVE_CATEGORY } from '../../rules/fleet/categoryForMissionsAndPilotRatings.ts';
import type { EmployeeSkill, HiredEmployee } from '../../rules/records/staff.ts';
import { findPilotInSeat } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { userAircraftSkillBonuses } from '../../rules/staff/playerLevelBonuses.ts';
import { calcEmployeeSkillValueTiered } from '../../rules/staff/skillEffectByLevelAndTier.ts';
import { GRADE_COLOR } from '../looks/employeeGradeColours.ts';
import { FALLBACK_CHARACTER_IMAGE, smallCharImgSrc } from '../looks/staffLook.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { getEmpName, getSkillName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';

interface Effect {
  readonly name: string;
  /** How much the skill adds, in percent. Null for a skill without a percentage. */
  readonly pct: number | null;
}

const effectOf = ({ grade, current_level, enhancement_tier }: HiredEmployee, skill: EmployeeSkill): Effect => ({
  name: getSkillName(skill),
  pct:
    typeof skill.val_cap === 'number'
      ? 100 * calcEmployeeSkillValueTiered('PILOT', skill, grade, current_level, enhancement_tier)
      : null,
});

/** Adds up effects with the same name. */
const sumEffects = (effects: readonly Effect[]): ReadonlyMap<string, number> => {
  const totals = new Map<string, number>();
  for (const { name, pct } of effects) if (pct !== null) totals.set(name, (totals.get(name) ?? 0) + pct);
  return totals;
};

const Effects = ({ effects }: { readonly effects: Iterable<readonly [string, number | null]> }) => (
  <ul>
    {[...effects].map(([name, pct]) => (
      <li key={name}>
        {name} {pct !== null && <b>+{pct.toFixed(0)}%</b>}
      </li>
    ))}
  </ul>
);

const Pilot = ({ seat, pilot }: { readonly seat: string; readonly pilot: HiredEmployee }) => {
  const { grade, current_level, current_rating, skills } = pilot;
  return (
    <article>
      <img src={smallCharImgSrc(pilot) ?? FALLBACK_CHARACTER_IMAGE} alt="" />
      <h4>
        <small>{seat}</small> <span style={{ color: GRADE_COLOR[grade] }}>{getEmpName(pilot)}</span>
        <small>
          {grade} Lv.{current_level} {current_rating}
        </small>
      </h4>
      <Effects effects={skills.map((skill) => effectOf(pilot, skill)).map(({ name, pct }) => [name, pct] as const)} />
    </article>
  );
};

const Player = () => {
  const { playerName, level, pilotRatingIndex } = usePlayerStore();
  const perks = userAircraftSkillBonuses(level).filter(({ nameKey }) => nameKey !== 'skill_ai_bonus');
  return (
    <article>
      <b className="me">ME</b>
      <h4>
        <small>CPT</small> {playerName}
        <small>{RATING_EFFECTIVE_CATEGORY[pilotRatingIndex] ?? 'Single'}</small>
      </h4>
      <Effects effects={perks.map(({ nameKey, pct }) => [t(nameKey), pct] as const)} />
    </article>
  );
};

interface Props {
  readonly aircraft: OwnedAircraft;
  readonly employees: readonly HiredEmployee[];
  readonly isPlayers: boolean;
}

/** Shows who flies the aircraft, and the total effects of the crew's skills and the player's level. */
export const AssignedCrew = ({ aircraft, employees, isPlayers }: Props) => {
  const level = usePlayerStore((player) => player.level);
  const captain = isPlayers ? undefined : findPilotInSeat(employees, aircraft.id, 'CAPTAIN');
  const copilot = findPilotInSeat(employees, aircraft.id, 'COPILOT');
  const skills = [captain, copilot].flatMap((pilot) => (pilot ? pilot.skills.map((skill) => effectOf(pilot, skill)) : []));
  const totals = sumEffects([
    ...userAircraftSkillBonuses(level).map(({ nameKey, pct }) => ({ name: t(nameKey), pct })),
    ...skills,
  ]);
  return (
    <>
      {totals.size > 0 && (
        <section className="totals">
          <h3>{t('hgr_detail_skill_totals')}</h3>
          <Effects effects={totals} />
        </section>
      )}
      {(isPlayers || captain || copilot) && (
        <section className="assigned-crew">
          <h3>{t('hgr_detail_crew_section')}</h3>
          <div className="crew-cards">
            {isPlayers && <Player />}
            {captain && <Pilot seat="CPT" pilot={captain} />}
            {copilot && <Pilot seat="FO" pilot={copilot} />}
          </div>
        </section>
      )}
    </>
  );
};
