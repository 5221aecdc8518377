import type { ReactNode } from 'react';
import { levelUpSpecialReward } from '../../rules/staff/experiencePerLevel.ts';
import { USER_LEVEL_SKILLS } from '../../rules/staff/playerLevelBonuses.ts';
import { RATING_DEFS } from '../../rules/staff/playerLicenceRatings.ts';
import { type TextKey, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import type { LevelRise } from './levelUps.ts';

const Unlocked = ({ title, icon, children }: { title: TextKey; icon: string; children: ReactNode }) => (
  <section className="unlocked">
    <h3>{t(title)}</h3>
    <p>
      <span aria-hidden>{icon}</span> {children}
    </p>
  </section>
);

/** Shows the new level, what it unlocks, and its reward in miles, which the server has already credited. */
export const LevelUpModal = ({ level, fromLevel, onClose }: LevelRise & { readonly onClose: () => void }) => {
  const skill = USER_LEVEL_SKILLS.find((perk) => perk.level === level);
  // Finds the rating for which this level allows a check ride. The Heavy rating is never announced in this dialog.
  const rating = RATING_DEFS.find(({ requiredLevel, fee, name }) => fee > 0 && requiredLevel === level && name !== 'Heavy');
  return (
    <Dialog label="LEVEL UP!" className="notice level-up" onDismiss={onClose}>
      <span className="emblem" aria-hidden>
        ⭐
      </span>
      <small>LEVEL UP!</small>
      <h2>Lv. {level}</h2>
      <p className="lines">{t('app_levelup_desc')}</p>
      {skill && (
        <Unlocked title="app_levelup_skill" icon={skill.icon}>
          {t(skill.nameKey)} <b>{skill.value}</b>
        </Unlocked>
      )}
      {rating && (
        <Unlocked title="app_levelup_check_ride" icon={rating.name === 'Airliner' ? '🛫' : '✈️'}>
          <b>{rating.name}</b> <small>{t('app_levelup_check_ride_hint')}</small>
        </Unlocked>
      )}
      <p className="miles">
        <img src="/images/icons/menu/milieage.png" alt={t('hud_contract_mile')} />+{levelUpSpecialReward(fromLevel, level)}
      </p>
      <footer>
        <button type="button" className="primary" onClick={onClose}>
          {t('app_levelup_confirm')}
        </button>
      </footer>
    </Dialog>
  );
};
