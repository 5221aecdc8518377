import type { ReactNode } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { MECHANIC_SKILL_ENHANCEMENT } from '../../rules/staff/skillEffectsByGrade.ts';
import { GradeBadge } from '../characters/GradeBadge.tsx';
import {
  type MaintenanceCompleteNotice,
  type MaintenanceNoticeMechanic,
  readMaintenanceCompleteNotices,
  useNextMaintenanceNotice,
  writeMaintenanceCompleteNotices,
} from '../state/aircraftMaintenanceNotices.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { getSkillName } from '../texts/staffAndItemNames.ts';
import { fill, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import { FactRow } from '../widgets/FactRow.tsx';
import './maintenanceNotices.css';

const formatMinutes = (minutes: number): string =>
  minutes > 0 ? `${minutes}${t('hgr_unit_min')}` : t('hgr_email_maint_time_now');

const portraitOf = ({ imageFile }: MaintenanceNoticeMechanic): string =>
  imageFile ? `/images/CHARACTERS/mechanics/${imageFile}` : '/images/CHARACTERS/general_npc/hangar/medium_general_mechanic.png';

const maintenanceSkillLabel = (source: string): string => {
  const label = t('hgr_maint_complete_skill_effect');
  const skill = Object.hasOwn(MECHANIC_SKILL_ENHANCEMENT, source) ? MECHANIC_SKILL_ENHANCEMENT[source] : undefined;
  return skill ? `${label} · ${getSkillName({ name: skill.nameKr, name_ingame: skill.nameEn, name_jp: skill.nameJp })}` : label;
};

/** Shows the mechanic whose skill finished the maintenance instantly. The report comes after this dialog. */
const MaintenanceSkillModal = ({
  mechanic,
  onConfirm,
}: {
  readonly mechanic: MaintenanceNoticeMechanic;
  readonly onConfirm: () => void;
}) => (
  <Dialog label={t('maint_skill_title')} className="maintenance-notice">
    <img className="hero" src={portraitOf(mechanic)} alt="" />
    <h2>⚡ {t('maint_skill_title')}</h2>
    <p>{fill(t('maint_skill_message'), { name: mechanic.name })}</p>
    <footer>
      <button type="button" className="primary" onClick={onConfirm}>
        {t('maint_skill_confirm')}
      </button>
    </footer>
  </Dialog>
);

const Mechanic = ({ mechanic }: { readonly mechanic: MaintenanceNoticeMechanic }) => {
  const { name, grade, level, local, xpGained } = mechanic;
  return (
    <li>
      <img src={portraitOf(mechanic)} alt="" />
      <span>
        <strong>{name}</strong> {grade && <GradeBadge employee={{ grade, enhancement_tier: 0 }} />}
        <small>
          {t('cp_role_mechanic')}
          {level !== null && ` · Lv.${level}`}
        </small>
      </span>
      {!local && <em>{fill(t('hgr_maint_complete_xp'), { xp: formatNumber(xpGained) })}</em>}
    </li>
  );
};

const sources: Readonly<Record<string, 'hgr_maint_complete_m03_drop' | 'hgr_maint_complete_m04_drop'>> = {
  M03: 'hgr_maint_complete_m03_drop',
  M04: 'hgr_maint_complete_m04_drop',
};

type Line = readonly [label: string, value: ReactNode];

/** Shows the items that make up the time or the cost, with the total at the end. */
const Account = ({ title, lines, sum }: { readonly title: string; readonly lines: readonly Line[]; readonly sum: Line }) => (
  <section>
    <h3>{title}</h3>
    <dl>
      {lines.map(([label, value], index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two mechanics can have the same skill, and the lines keep their order
        <FactRow key={index} name={label}>
          {value}
        </FactRow>
      ))}
      <FactRow name={sum[0]} className="sum">
        {sum[1]}
      </FactRow>
    </dl>
  </section>
);

const timeLines = (notice: MaintenanceCompleteNotice): readonly Line[] => {
  const { mechanicEffects, couponTimeSavedMin, instantSavedMin } = notice;
  const saved = mechanicEffects.filter(({ timeSavedSec }) => timeSavedSec > 0);
  return [
    [t('hgr_maint_complete_time_base'), formatMinutes(notice.baseTimeMin)],
    ...saved.map(({ source, timeSavedMin, timeSavedSec }): Line => {
      const time = timeSavedMin > 0 ? formatMinutes(timeSavedMin) : fill(t('hgr_maint_complete_seconds'), { n: timeSavedSec });
      return [maintenanceSkillLabel(source), `−${time}`];
    }),
    ...(couponTimeSavedMin > 0 ? [[t('hgr_maint_complete_time_saved'), `−${formatMinutes(couponTimeSavedMin)}`] as const] : []),
    ...(instantSavedMin > 0 ? [[t('hgr_maint_complete_instant_effect'), `−${formatMinutes(instantSavedMin)}`] as const] : []),
  ];
};

const costLines = ({ baseCost, mechanicEffects, couponCostSaved }: MaintenanceCompleteNotice): readonly Line[] => {
  const saved = mechanicEffects.filter(({ costSaved }) => costSaved > 0);
  return [
    [t('hgr_maint_complete_cost_base'), dollars(baseCost)],
    ...saved.map(({ source, costSaved }): Line => {
      const label = source === 'GRADE' ? t('hgr_maint_complete_grade_effect') : maintenanceSkillLabel(source);
      return [label, `−${dollars(costSaved)}`];
    }),
    ...(couponCostSaved > 0 ? [[t('hgr_maint_complete_cost_saved'), `−${dollars(couponCostSaved)}`] as const] : []),
  ];
};

const Aircraft = ({ notice }: { readonly notice: MaintenanceCompleteNotice }) => {
  const { aircraftImage, aircraftName, aircraftRegistration, aircraftCategory, airportIcao, airportName } = notice;
  return (
    <header>
      {aircraftImage.startsWith('/') ? <img src={aircraftImage} alt="" /> : <i aria-hidden>{aircraftImage || '✈️'}</i>}
      <div>
        <small>
          {aircraftCategory} <b className="done">{t('hgr_maint_complete_title')}</b>
        </small>
        <strong>{aircraftName}</strong> {aircraftRegistration}
        <small>
          {t('hgr_maint_complete_airport')} {msfsAirportCode(airportIcao)}
          {airportName && ` · ${airportName}`}
        </small>
      </div>
    </header>
  );
};

const Report = ({ notice, onConfirm }: { readonly notice: MaintenanceCompleteNotice; readonly onConfirm: () => void }) => {
  const { mechanics, drops, lifeExtendedHours, instant, instantSavedMin } = notice;
  return (
    <Dialog label={t('hgr_maint_complete_title')} className="wide maintenance-notice">
      <h2>
        🔧<sup>✓</sup> {t('hgr_maint_complete_title')}
      </h2>
      <Aircraft notice={notice} />
      <div className="halves">
        <section>
          <h3>{t('hgr_maint_complete_mechanics')}</h3>
          <ul>
            {mechanics.map((mechanic) => (
              <Mechanic key={mechanic.instanceId} mechanic={mechanic} />
            ))}
          </ul>
          {mechanics.length === 0 && <p className="hint">{t('hgr_maint_complete_no_mechanics')}</p>}
          {lifeExtendedHours > 0 && (
            <p className="success">
              {t('hgr_maint_complete_life_effect')} +{formatNumber(Math.round(lifeExtendedHours * 10) / 10)}
              {t('unit_hour')}
            </p>
          )}
          {instant && !instantSavedMin && (
            <p className="success">
              {t('hgr_maint_complete_instant_effect')} {t('hgr_maint_complete_applied')}
            </p>
          )}
        </section>
        <section>
          <h3>{t('hgr_maint_complete_items')}</h3>
          <ul>
            {drops.map(({ itemId, name, source, grade }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the same item can be found twice, and the items keep their order
              <li key={`${itemId} ${index}`}>
                🧰{' '}
                <span>
                  <strong>{name}</strong> {grade}
                  {source && sources[source] && <small>{t(sources[source])}</small>}
                </span>
              </li>
            ))}
          </ul>
          {drops.length === 0 && <p className="hint">{t('hgr_maint_complete_no_items')}</p>}
        </section>
        <Account
          title={t('hgr_maint_complete_time')}
          lines={timeLines(notice)}
          sum={[t('hgr_maint_complete_time_actual'), formatMinutes(notice.actualTimeMin)]}
        />
        <Account
          title={t('hgr_maint_complete_cost')}
          lines={costLines(notice)}
          sum={[t('hgr_maint_complete_cost_actual'), dollars(notice.actualCost)]}
        />
      </div>
      <footer>
        <p className="hint">{t('hgr_maint_complete_updated')}</p>
        <button type="button" className="primary" onClick={onConfirm}>
          {t('hgr_maint_complete_confirm')}
        </button>
      </footer>
    </Dialog>
  );
};

/** Shows the reports of finished maintenance one after the other, on whatever screen the player is. */
export const MaintenanceCompleteNotices = () => {
  const notice = useNextMaintenanceNotice();
  if (!notice) return null;
  const { sessionId, instant, instantMechanic, instantSkillAcknowledged } = notice;
  const replaceFirst = (...next: readonly MaintenanceCompleteNotice[]) =>
    writeMaintenanceCompleteNotices([...next, ...readMaintenanceCompleteNotices().slice(1)]);
  return (
    <ErrorBoundary key={sessionId} name="maintenance-report" as="dialog" onLeave={() => replaceFirst()}>
      {instant && instantMechanic && !instantSkillAcknowledged ? (
        <MaintenanceSkillModal
          mechanic={instantMechanic}
          onConfirm={() => replaceFirst({ ...notice, instantSkillAcknowledged: true })}
        />
      ) : (
        <Report notice={notice} onConfirm={() => replaceFirst()} />
      )}
    </ErrorBoundary>
  );
};
