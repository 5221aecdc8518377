/** Translates the server's whole state into columns of the player's row. Aircraft, staff and items are written elsewhere. */
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import type { ServerCompany } from '../../rules/records/server/company.ts';
import { toUserStatusFields } from './economyMirror.ts';
import type { ColumnsToWrite } from './mirrorRows.ts';

interface ServerMirrorPlan {
  readonly userStatus: ColumnsToWrite<'user_status'>;
  readonly hubIcao: string | null;
}

/** Returns the columns to write. Values that the server doesn't know yet are left out, so that the save keeps its own. */
export const planServerMirror = (state: CompanyStateOnServer): ServerMirrorPlan => {
  const { economy, company, career, account } = state;
  return {
    userStatus: {
      ...(economy && toUserStatusFields(economy)),
      ...(company && {
        ...companyFields(company),
        current_airport_icao: company.current_airport_icao || undefined,
      }),
      ...(career && careerFields(career)),
      gacha_pity_count: state.gacha_pity ? JSON.stringify(state.gacha_pity) : undefined,
      check_ride_paid_ratings: JSON.stringify(state.check_ride_paid_ratings),
      player_name: account.nickname || undefined,
      company_name: account.company_name || undefined,
      company_tag: account.company_tag || undefined,
    },
    hubIcao: company?.hub?.icao ?? null,
  };
};

export const companyFields = (company: ServerCompany) =>
  ({
    office_level: company.office_level,
    training_manual: company.training_manual,
    pilot_rating_index: company.pilot_rating_index,
    hub_transfer_used: company.hub_transfer_used ? 1 : 0,
  }) satisfies Partial<UserStatusRow>;

export const careerFields = (career: CompanyStateOnServer['career']) =>
  ({
    total_flights: career.total_flights,
    total_distance_nm: career.total_distance_nm,
    total_earnings: career.total_earnings,
    // Minutes.
    total_flight_time: career.total_flight_sec / 60,
  }) satisfies Partial<UserStatusRow>;
