import type { EmployeeSkill, MasterEmployee } from '../../rules/records/staff.ts';
import { calcEmployeeSkillValueTiered } from '../../rules/staff/skillEffectByLevelAndTier.ts';
import { formatSkillPreviewValue } from '../looks/skillTexts.ts';
import { getEmpName, getSkillName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';
import type { DrawnEmployee } from './gachaResultsAsShown.ts';
import { ROLE_TEXTS_AND_BACKGROUNDS } from './gradeAndRoleLooks.ts';
import { NextButton } from './NextButton.tsx';
import { translateNationality } from './nationality.ts';
import { returnToRoleSelection, showNextScreen, useRecruitment } from './recruitmentStore.ts';
import { RecruitmentShareIcon } from './share/RecruitmentShareIcon.tsx';

/** Returns the text that says how strong the skill is at level 1. Returns null when the catalogue doesn't tell. */
const skillEffectText = ({ role, grade }: MasterEmployee, skill: EmployeeSkill): string | null =>
  typeof skill.val_cap === 'number'
    ? formatSkillPreviewValue(role, skill.skill_id, calcEmployeeSkillValueTiered(role, skill, grade, 1, 0))
    : null;

const Qualities = ({ employee }: { readonly employee: MasterEmployee }) => {
  const { role, rating, nationality, skills } = employee;
  return (
    <div className="qualities">
      <p>
        <b>{t(ROLE_TEXTS_AND_BACKGROUNDS[role].text)}</b>
        {role !== 'DISPATCHER' && rating && (
          <span>
            <small>{t('stf_label_rating')}</small> {rating}
          </span>
        )}
        {nationality && <span>{translateNationality(nationality)}</span>}
      </p>
      {skills.length > 0 && (
        <ul>
          {skills.map((skill) => (
            <li key={skill.slot}>
              <span>{getSkillName(skill)}</span>
              <b>{skillEffectText(employee, skill)}</b>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
};

interface ActionsProps {
  readonly onShare: () => void;
  readonly onClose: () => void;
}

const ShareButton = ({ onShare }: Pick<ActionsProps, 'onShare'>) => (
  <button type="button" className="share" onClick={onShare}>
    <RecruitmentShareIcon />
    {t('share_button')}
  </button>
);

const SingleActions = ({ onShare, onClose }: ActionsProps) => (
  <div className="actions">
    <NextButton onClick={returnToRoleSelection}>{t('gacha_again_btn')}</NextButton>
    <ShareButton onShare={onShare} />
    <button type="button" className="quiet" onClick={onClose}>
      {t('gacha_close')}
    </button>
  </div>
);

const PresentationActions = ({ onShare }: Pick<ActionsProps, 'onShare'>) => {
  const { index, results } = useRecruitment();
  const isLast = index === results.length - 1;
  return (
    <div className="actions">
      <NextButton onClick={() => showNextScreen('presentation', index)}>
        {t(isLast ? 'gacha_result_view_all_btn' : 'gacha_result_next_btn')}
      </NextButton>
      <ShareButton onShare={onShare} />
      <small>
        {index + 1} / {results.length}
      </small>
    </div>
  );
};

interface Props extends ActionsProps {
  readonly person: DrawnEmployee;
}

/** Shows who a new employee is, and what they can do. */
export const EmployeeIntroduction = ({ person, ...actions }: Props) => {
  const { employee, isDuplicate } = person;
  const isSingle = useRecruitment(({ screen }) => screen === 'result');
  const notice = isDuplicate
    ? `${t('gacha_duplicate')} ${t('gacha_dup_card')}`
    : t(isSingle ? 'gacha_hired_done' : 'gacha_result_new_badge');
  return (
    <div className="introduction">
      <h2>
        {getEmpName(employee)} <em>{employee.grade}</em>
      </h2>
      <Qualities employee={employee} />
      {isSingle ? <SingleActions {...actions} /> : <PresentationActions {...actions} />}
      <p className="notice">{notice}</p>
    </div>
  );
};
