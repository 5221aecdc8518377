/**
 * Holds every text of the interface in three languages. `t('hgr_title')` returns the text with this key in the player's language.
 */

import { findText } from './findText.ts';
import { getLang } from './language.ts';
import { activeMission } from './tables/activeMission.ts';
import { airports } from './tables/airports.ts';
import { briefing } from './tables/briefing.ts';
import { buttons } from './tables/buttons.ts';
import { cargo } from './tables/cargo.ts';
import { checkRide } from './tables/checkRide.ts';
import { company } from './tables/company.ts';
import { contractBriefs } from './tables/contractBriefs.ts';
import { contracts } from './tables/contracts.ts';
import { dialogs } from './tables/dialogs.ts';
import { dispatchers } from './tables/dispatchers.ts';
import { hangar } from './tables/hangar.ts';
import { homeScreenEventLog } from './tables/homeScreenEventLog.ts';
import { hubPlayers } from './tables/hubPlayers.ts';
import { hud } from './tables/hud.ts';
import { inbox } from './tables/inbox.ts';
import { items } from './tables/items.ts';
import { leaderboard } from './tables/leaderboard.ts';
import { login } from './tables/login.ts';
import { mails } from './tables/mails.ts';
import { mainTab } from './tables/mainTab.ts';
import { map } from './tables/map.ts';
import { market } from './tables/market.ts';
import { missionBoard } from './tables/missionBoard.ts';
import { player } from './tables/player.ts';
import { playerOrCompanyRenaming } from './tables/playerOrCompanyRenaming.ts';
import { recruitment } from './tables/recruitment.ts';
import { serverAnswers } from './tables/serverAnswers.ts';
import { serverMaintenance } from './tables/serverMaintenance.ts';
import { settings } from './tables/settings.ts';
import { shop } from './tables/shop.ts';
import { simulator } from './tables/simulator.ts';
import { staff } from './tables/staff.ts';
import { staffPromotion } from './tables/staffPromotion.ts';
import { startScreen } from './tables/startScreen.ts';
import { startup } from './tables/startup.ts';
import { updates } from './tables/updates.ts';
import { weeklySettlement } from './tables/weeklySettlement.ts';

export { adaptKoreanParticle, fill } from '../../rules/fill.ts';

export const texts = {
  ...missionBoard,
  ...briefing,
  ...cargo,
  ...airports,
  ...activeMission,
  ...contracts,
  ...contractBriefs,
  ...simulator,
  ...checkRide,
  ...mails,
  ...company,
  ...weeklySettlement,
  ...hubPlayers,
  ...playerOrCompanyRenaming,
  ...leaderboard,
  ...hangar,
  ...map,
  ...homeScreenEventLog,
  ...market,
  ...shop,
  ...items,
  ...staff,
  ...dispatchers,
  ...recruitment,
  ...staffPromotion,
  ...serverAnswers,
  ...serverMaintenance,
  ...startup,
  ...startScreen,
  ...login,
  ...updates,
  ...dialogs,
  ...settings,
  ...inbox,
  ...mainTab,
  ...hud,
  ...player,
  ...buttons,
};

export type TextKey = keyof typeof texts;

/** Returns the text of a key in the player's language. Its placeholders are left for `fill`. */
export const t = (key: TextKey): string => findText(texts, key);

/** Joins sentences, with spaces between them except in Japanese. */
export const joinSentences = (...said: readonly string[]): string => said.join(getLang() === 'ja' ? '' : ' ');

/** The keys that have a second text for the number 1, such as `hc_total` with `hc_total_one`. */
type CountedKey = { [Key in TextKey]: `${Key}_one` extends TextKey ? Key : never }[TextKey];

/** Returns the text for this number of things, such as "{n} flight" or "{n} flights". */
export const textForCount = (key: CountedKey, count: number): string => t(count === 1 ? `${key}_one` : key);
