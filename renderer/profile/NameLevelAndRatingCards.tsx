import { useState } from 'react';
import { getXpPercent, getXpRequired, MAX_LEVEL, USER_EXP } from '../../rules/staff/experiencePerLevel.ts';
import { USER_LEVEL_SKILLS } from '../../rules/staff/playerLevelBonuses.ts';
import { RATING_DEFS } from '../../rules/staff/playerLicenceRatings.ts';
import { RatingCheckRideModal } from '../checkRide/RatingCheckRideModal.tsx';
import { NameChangeModal } from '../header/NameChangeModal.tsx';
import { showMissionList, useMissionTab } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { changeTab } from '../state/tabsAndSubScreens.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { hasAvailableCheckRideRating } from './checkRideAvailability.ts';
import { ProfileCardDetailsButton } from './ProfileCardDetailsButton.tsx';

/** Opens the mission tab: with the current flight if there is one, otherwise with the general board, which offers check rides. */
const showCheckRide = (): void => {
  if (useMissionTab.getState().screen !== 'active') showMissionList('general');
  changeTab('mission');
};

export const NameCard = () => {
  const name = usePlayerStore(({ playerName }) => playerName);
  const [isRenaming, setIsRenaming] = useState(false);
  return (
    <>
      <section className="panel name-card">
        <h2>{t('mi_pilot_name')}</h2>
        <button type="button" className="quiet" onClick={() => setIsRenaming(true)}>
          {t('common_edit')}
        </button>
        <strong>{name}</strong>
      </section>
      {isRenaming && <NameChangeModal target="nickname" onClose={() => setIsRenaming(false)} />}
    </>
  );
};

const Perks = ({ level: reached }: { readonly level: number }) => (
  <ul className="perks">
    {USER_LEVEL_SKILLS.map(({ level, nameKey, value, icon }) => (
      <li key={level} className={level > reached ? 'locked' : ''}>
        <span aria-hidden>{icon}</span>
        {t(nameKey)}
        <small>Lv.{level}</small>
        <b>{value}</b>
        <span>{level > reached && '🔒'}</span>
      </li>
    ))}
  </ul>
);

export const LevelCard = () => {
  const { level, xp } = usePlayerStore();
  const [isOpen, setIsOpen] = useState(false);
  const required = getXpRequired(USER_EXP, level);
  const percent = getXpPercent(xp, required);
  return (
    <section className="panel level-card">
      <h2>{t('mi_pilot_level')}</h2>
      <ProfileCardDetailsButton of={t('mi_pilot_level')} isOpen={isOpen} onClick={() => setIsOpen(!isOpen)}>
        {t(isOpen ? 'common_collapse' : 'common_expand_skills')}
      </ProfileCardDetailsButton>
      <strong>Lv.{level}</strong>
      <p>{level >= MAX_LEVEL ? 'MAX' : `${formatNumber(xp)} / ${formatNumber(required)} XP`}</p>
      <div className="progress">
        <meter value={percent} max={100} aria-label={t('mi_pilot_level')} />
        <small>{percent}%</small>
      </div>
      {isOpen && <Perks level={level} />}
    </section>
  );
};

export const LicenceRatingCard = () => {
  const { level, pilotRatingIndex, checkRideStatus } = usePlayerStore();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <section className="panel rating-card">
        <h2>
          {t('mi_pilot_rating')}
          {hasAvailableCheckRideRating(RATING_DEFS, level, pilotRatingIndex) && <i>!</i>}
        </h2>
        <ProfileCardDetailsButton of={t('mi_pilot_rating')} onClick={() => setIsOpen(true)}>
          {t('common_expand_detail')}
        </ProfileCardDetailsButton>
        <p>
          {RATING_DEFS.map(({ index, name }) => (
            <span key={name}>
              {index > 0 && ' - '}
              {index <= pilotRatingIndex ? <b>{name}</b> : name}
            </span>
          ))}
          {checkRideStatus?.status === 'ACTIVE' && (
            <em>
              {' · '}
              {checkRideStatus.mission.ratingName} {t('mi_rating_progress')}
            </em>
          )}
        </p>
      </section>
      {isOpen && <RatingCheckRideModal onClose={() => setIsOpen(false)} onStartMission={showCheckRide} />}
    </>
  );
};
