/*
 * Leads through a skill exchange in steps kept in local state: the player opens the choice, picks
 * a skill and confirms at the quoted price. If the employee has a swapSlotSkillId, that skill
 * takes the place of the choice and the skill buttons stay locked. A successful exchange clears
 * and closes the choice, while an unsuccessful one leaves it as it was, so the player can confirm
 * again once a new quote has come.
 */
import { useState } from 'react';
import type { EnhancementQuote } from '../../../rules/records/server/staffCalls.ts';
import { canSwapSkill, getBonusSkillCandidates } from '../../../rules/staff/promotion.ts';
import { candidateSkillName, describeSkillValue } from '../../looks/skillTexts.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dollars } from '../../texts/amounts.ts';
import { getSkillName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { ServerButton } from '../../widgets/ServerButton.tsx';

interface Props {
  readonly employee: StaffRecord;
  readonly quote: EnhancementQuote | null;
  readonly noQuote: string;
  readonly isBusy: boolean;
  /** Returns true when the skill has been exchanged. */
  readonly onSwap: (skillId: string | null, quote: EnhancementQuote) => Promise<boolean>;
}

/** Lets the player exchange a fully promoted employee's skill for a random one. Later, only the new skill can be exchanged. */
export const SkillSwap = ({ employee, quote, noQuote, isBusy, onSwap }: Props) => {
  const { role, grade, enhancement_tier, skills, swapSlotSkillId: fixed } = employee;
  const balance = usePlayerStore((player) => player.balance);
  const [isOpen, setIsOpen] = useState(false);
  const [chosen, setChosen] = useState<string | null>(null);
  // Slot 0 is the passive skill, which can't be exchanged, so an employee with nothing else gets
  // only a message. The hooks must stay above this return, because React needs the same hooks in
  // the same order at each render.
  if (!fixed && !skills.some(({ slot }) => slot > 0)) return <p>{t('enh_already_max')}</p>;

  // The fixed skill wins over a choice. If it is P01, the target is P01 from the start, and
  // opening the section lists the candidates without another click.
  const target = fixed ?? chosen;
  // The empty array makes flatMap drop slots without a skill: P01 and undefined become a list with
  // P01 alone.
  const candidates = getBonusSkillCandidates(
    role,
    grade,
    skills.flatMap(({ skill_id }) => skill_id ?? []),
  );
  const cost = quote?.money_cost;
  const swap = async () => {
    // onSwap gives false not only after a refusal, but also if the dialog has closed or a newer
    // request has begun in the meantime. The choice is then left alone. For a fixed skill, null is
    // sent instead of an id, since there is nothing to choose.
    if (!quote || !(await onSwap(fixed ? null : chosen, quote))) return;
    setChosen(null);
    // Hides the choice of skills again. For another exchange, the player has to open it once more.
    setIsOpen(false);
  };

  return (
    <>
      <section>
        <h3>{t('enh_skill_list_label')}</h3>
        <div className="skills-held">
          {skills.map((skill) => (
            <button
              key={skill.slot}
              type="button"
              aria-pressed={skill.skill_id !== undefined && skill.skill_id === target}
              disabled={!isOpen || fixed !== null || skill.slot === 0 || !skill.skill_id}
              onClick={() => setChosen(skill.skill_id ?? null)}
            >
              <span>{getSkillName(skill)}</span>
              <b>{skill.slot === 0 ? t('stf_passive') : describeSkillValue(employee, skill)}</b>
            </button>
          ))}
        </div>
        <p className="hint">{t('enh_swap_slot_guide')}</p>
      </section>
      {isOpen && !target && <p>{t('enh_swap_choose_label')}</p>}
      {isOpen && target && (
        <section>
          <h3>{t('enh_swap_candidates_label')}</h3>
          <ul className="skill-candidates">
            {candidates.map((id) => (
              <li key={id}>{candidateSkillName(role, id)}</li>
            ))}
          </ul>
        </section>
      )}
      <footer>
        <dl className="swap-cost">
          <dt>{t('enh_swap_cost')}</dt>
          <dd className={cost !== undefined && balance < cost ? 'error' : ''}>{cost === undefined ? noQuote : dollars(cost)}</dd>
          <dt>{t('cp_nw_breakdown_cash')}</dt>
          <dd>{dollars(balance)}</dd>
        </dl>
        {isOpen ? (
          <ServerButton
            className="primary"
            wish="POST /v1/employees/reroll-skill"
            whom={employee.server_instance_id}
            disabled={!target || !canSwapSkill(balance, cost, enhancement_tier) || isBusy}
            onClick={swap}
          >
            {t('enh_swap_confirm')}
          </ServerButton>
        ) : (
          <button type="button" className="quiet" onClick={() => setIsOpen(true)}>
            {t('enh_swap_skill')}
          </button>
        )}
      </footer>
    </>
  );
};
