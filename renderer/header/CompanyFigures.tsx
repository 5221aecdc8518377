import { fleetCapacity } from '../../rules/company/fleetCapacity.ts';
import { getReputationGrade } from '../../rules/company/reputation.ts';
import { getXpPercent, getXpRequired, USER_EXP } from '../../rules/staff/experiencePerLevel.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { PencilIcon, PlaneIcon } from '../widgets/icons.tsx';
import { GRADE_COLOR } from './hudFigures.ts';
import { LabelledFigure } from './LabelledFigure.tsx';
import { RewardEventBadge } from './RewardMultiplierBadge.tsx';
import { useRewardEventBadges } from './useRewardMultiplierBadges.ts';

const CompanyName = ({ onRename }: { readonly onRename: () => void }) => {
  const { companyName, companyTag } = usePlayerStore();
  return (
    <button type="button" className="company" title={t('hud_edit_company_title')} onClick={onRename}>
      <small>
        {t('hud_airline')} {companyTag && <span>#{companyTag}</span>} <PencilIcon />
      </small>
      <b title={companyName}>{companyName}</b>
    </button>
  );
};

const Grade = () => {
  const grade = usePlayerStore(({ reputation }) => getReputationGrade(reputation));
  return (
    <b className="grade" style={{ color: GRADE_COLOR[grade] }} title={t('cp_reputation_lbl')}>
      {grade}
    </b>
  );
};

const Fleet = () => {
  const { aircraft, officeLevel } = usePlayerStore();
  const capacity = useStaffStore(({ employees }) => fleetCapacity(officeLevel, employees));
  return (
    <LabelledFigure label={t('hud_aircraft_owned')}>
      <span className={aircraft.length > capacity ? 'too-many' : undefined}>{aircraft.length}</span>
      <i>
        /{capacity}
        {t('hud_aircraft_unit')}
      </i>
    </LabelledFigure>
  );
};

const Level = () => {
  const { level, xp } = usePlayerStore();
  const { xp: badge } = useRewardEventBadges();
  const required = getXpRequired(USER_EXP, level);
  const percent = getXpPercent(xp, required);
  return (
    <div className="level">
      <b>
        Lv.{level}
        <RewardEventBadge axis="xp" badge={badge} />
      </b>
      <small>{required > 0 ? `${formatNumber(xp)} / ${formatNumber(required)}` : 'MAX'}</small>
      <div className="bar">
        <div style={{ width: `${percent}%` }} />
      </div>
    </div>
  );
};

const CurrentAircraft = () => {
  const { aircraft, assignedAircraftId } = usePlayerStore();
  const flown = assignedAircraftId === null ? undefined : aircraft.find(({ id }) => id === assignedAircraftId);
  return (
    <LabelledFigure label={t('hud_current_aircraft')} isTall>
      {flown ? (
        <>
          {flown.short_name || flown.name}
          <small>{flown.registration || '—'}</small>
        </>
      ) : (
        <span className="none">{t('hud_no_aircraft')}</span>
      )}
    </LabelledFigure>
  );
};

/** Shows the company's name, reputation and fleet, and the player's level and aircraft. */
export const CompanyFigures = ({ onRename }: { readonly onRename: () => void }) => (
  <section className="who">
    <PlaneIcon />
    <CompanyName onRename={onRename} />
    <Grade />
    <Fleet />
    <Level />
    <CurrentAircraft />
  </section>
);
