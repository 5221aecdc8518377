import { EMPLOYEE_EXP, getXpRequired, MAX_LEVEL } from '../../../rules/staff/experiencePerLevel.ts';
import { xpPercent } from '../../looks/staffLook.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { t } from '../../texts/texts.ts';
import './growth.css';

export const XpSection = ({ employee }: { readonly employee: StaffRecord }) => {
  const { current_level: level, current_xp } = employee;
  const isLast = level >= MAX_LEVEL;
  const percent = xpPercent(employee);
  const playerLevel = usePlayerStore((player) => player.level);
  const isHeldBack = !isLast && percent === 100 && level >= playerLevel;
  const progress = isLast ? 'MAX' : `${formatNumber(current_xp)} / ${formatNumber(getXpRequired(EMPLOYEE_EXP, level))} XP`;
  return (
    <details className="xp">
      <summary>{t('stf_xp_title')}</summary>
      <div>
        <b>Lv.{level}</b>
        <p>
          <meter min={0} max={100} value={percent} aria-label={progress} />
          <small>{progress}</small>
          <small>{percent}%</small>
        </p>
        <b>{isLast ? 'MAX' : `Lv.${level + 1}`}</b>
      </div>
      {isHeldBack && <small className="hint">{t('stf_xp_held_back')}</small>}
    </details>
  );
};
