/** Writes the mails that the player gets from the hub's workshop. */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { formatMaintenanceEmailBody } from '../texts/aircraftMaintenanceMail.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { sendEventWithinPage } from './eventsWithinPage.ts';
import type { OwnedAircraft } from './ownedAircraft.ts';
import { usePlayerStore } from './playerStore.ts';
import { loadAirports, useAirports } from './referenceData.ts';
import { useStaffStore } from './staffStore.ts';

const mailFromWorkshop = (subject: TextKey, body: TextKey, about: Readonly<Record<string, string>>): void => {
  const { hubIcaos } = usePlayerStore.getState();
  const mechanic = useStaffStore
    .getState()
    .employees.find(({ role, assigned_icao }) => role === 'MECHANIC' && assigned_icao === hubIcaos[0]);
  const sender = (mechanic && getEmpName(mechanic)) || t('hgr_maint_team');
  const mail = {
    type: 'MAINTENANCE',
    from_name: sender,
    subject: fill(t(subject), about),
    body: fill(formatMaintenanceEmailBody(body, sender, mechanic !== undefined), { from: sender, ...about }),
    auto_delete: 1,
  } as const;
  window.emailsAPI.add(mail).then(
    () => sendEventWithinPage('wl:email-added'),
    (error) => console.warn('[mail] not written:', subject, error),
  );
};

/** Tells the player by mail that the aircraft is no longer allowed to fly, because its service life is used up. */
export const mailGrounding = ({ short_name, name, registration, reg }: OwnedAircraft): void =>
  mailFromWorkshop('life_depleted_email_subject', 'life_depleted_email_body', {
    name: short_name || name,
    reg: registration || reg || '',
  });

/**
 * Tells the player by mail that the aircraft is back at the hub. Only for aircraft that the server doesn't know: for all others
 * the main process writes this mail.
 */
export const announceAircraftBackAtHub = ({ short_name, name }: OwnedAircraft, icao: string): void =>
  mailFromWorkshop('hgr_email_hub_subject', 'hgr_email_hub_body', { name: short_name || name, icao: msfsAirportCode(icao) });

/** Tells the player by mail that the aircraft has to stay at this airport until its overdue maintenance is done. */
export const mailOverdueMaintenance = async (aircraft: OwnedAircraft, captain: HiredEmployee, icao: string): Promise<void> => {
  const name = aircraft.short_name || aircraft.name;
  if (icao === usePlayerStore.getState().hubIcaos[0]) {
    mailFromWorkshop('ai_email_hub_maint_subject', 'ai_email_hub_maint_body', { name, pilot: getEmpName(captain) ?? '' });
    return;
  }
  await loadAirports([icao]);
  const airport = useAirports.getState()[icao];
  const code = msfsAirportCode(icao);
  const place = airport ? `${airport.name} (${code})` : code;
  mailFromWorkshop('ai_email_away_maint_subject', 'ai_email_away_maint_body', { name, airport: place });
};
