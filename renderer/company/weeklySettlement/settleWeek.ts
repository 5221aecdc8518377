/**
 * Asks the server to charge the weekly costs. Then it writes the receipt, the ledger and the mail, and changes the staff's
 * loyalty.
 */

import { weeklyReputationChange } from '../../../rules/company/reputation.ts';
import { ledgerEntryKeyBuilders } from '../../../rules/ledgerEntryKeyBuilders.ts';
import type { V1Success } from '../../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import type { WeeklySettlement } from '../../../rules/records/server/economyCalls.ts';
import { applyLoyaltyPenalty, applyWeeklyLoyalty } from '../../../rules/staff/loyalty.ts';
import { runOrLogError } from '../../runOrLogError.ts';
import { bookCash } from '../../state/cashBook.ts';
import { triggerCloudSaveUpload } from '../../state/cloudSaveUpload.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { sendEventWithinPage } from '../../state/eventsWithinPage.ts';
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { writeSave } from '../../state/readAndWriteSave.ts';
import { settle } from '../../state/settle.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { addWeeklySettlementNotice, type SettlementCosts } from './settlementNotices.ts';

export interface SettlementOutcome {
  /** Whether the server has settled the week, or has said that no settlement is due yet. */
  readonly confirmed: boolean;
  readonly retryable: boolean;
}

type Loyalties = Parameters<Window['v1API']['settleWeek']>[0];

/** Returns each employee's loyalty, which the page computes. The request for the settlement sends these values to the server. */
export const currentWeeklySettlementLoyalties = (): NonNullable<Loyalties> =>
  useStaffStore
    .getState()
    .employees.flatMap(({ server_instance_id: instance_id, loyalty }) => (instance_id ? { instance_id, loyalty } : []));

const settlementLines = ({ costs, salary, interest, total }: WeeklySettlement): SettlementCosts => ({
  landingFee: costs.landing_fee,
  lightingFee: costs.lighting_fee,
  parkingFee: costs.parking_fee,
  rentFee: costs.rent_fee,
  salary,
  interest,
  total,
});

const lineTotal = ({ total: _, ...lines }: SettlementCosts): number =>
  Object.values(lines).reduce((sum, amount) => sum + amount, 0);

const linesAgreeWithTotal = (lines: SettlementCosts): boolean => lineTotal(lines) === lines.total;

const changeStaff = (change: (staff: readonly StaffRecord[]) => readonly StaffRecord[]): void => {
  const { employees } = useStaffStore.getState();
  const after = change(employees);
  useStaffStore.setState({ employees: after });
  for (const { hired_id, loyalty, last_paid_date, isSample } of after) {
    if (!isSample) writeSave((save) => save.upsertEmployee({ hired_id, loyalty, last_paid_date: last_paid_date ?? '' }));
  }
};

/**
 * Changes the company's reputation and the staff's loyalty after a settlement. A negative balance lowers the loyalty and, if the
 * company has a loan, also the reputation.
 */
const changeReputationAndLoyalty = (balance: number, salary: number, hadLoan: boolean, settledDate: string): void => {
  usePlayerStore.getState().addReputation(weeklyReputationChange({ balance, salaries: salary, hasLoan: hadLoan }));
  if (balance < 0) {
    changeStaff((staff) => applyWeeklyLoyalty(applyLoyaltyPenalty(staff, -10), false));
    return;
  }
  changeStaff((staff) => applyWeeklyLoyalty(staff, true).map((employee) => ({ ...employee, last_paid_date: settledDate })));
};

const describeLines = (lines: SettlementCosts, settledDate: string): string => {
  const parts = [
    [t('cp_tx_interest'), lines.interest],
    [t('cp_tx_salary'), lines.salary],
    [t('cp_tx_landing'), lines.landingFee],
    [t('cp_tx_lighting'), lines.lightingFee],
    [t('cp_tx_parking'), lines.parkingFee],
    [t('cp_tx_rent'), lines.rentFee],
  ] as const;
  return `(${settledDate.slice(5)})|${parts.map(([name, amount]) => `${name} -${dollars(amount)}`).join(' · ')}`;
};

const writeMail = (lines: SettlementCosts) =>
  window.emailsAPI.add({
    type: 'SETTLEMENT',
    from_name: t('app_email_settle_from'),
    subject: t('app_email_settle_subject'),
    body: fill(t('app_email_settle_body'), {
      landing: formatNumber(lines.landingFee),
      lighting: formatNumber(lines.lightingFee),
      parking: formatNumber(lines.parkingFee),
      rent: formatNumber(lines.rentFee),
      salary: formatNumber(lines.salary),
      interest: formatNumber(lines.interest),
      total: formatNumber(lines.total),
    }),
    auto_delete: 0,
    delete_trigger: null,
    related_icao: null,
  });

type Week = ServerReplyData<'POST /v1/economy/settle-week'>;

/**
 * Applies the server's answer. If the week was settled, also writes the receipt, the ledger and the mail. `epoch` identifies the
 * save for which the server was asked.
 */
export const receiveSettlementAnswer = async (
  data: Week,
  answer: V1Success<Week>,
  epoch: string | null = gameProgressStorage.getEpoch(),
): Promise<void> => {
  const { economy } = data;
  const { loanAmount, applyServerEconomy } = usePlayerStore.getState();
  applyServerEconomy(economy);
  if (!data.settled) return;
  const { settlement } = data;
  const settledDate = new Date(getUtcNow()).toISOString().slice(0, 10);
  const { txn_id, week } = settlement;
  const { balance } = economy;
  const lines = settlementLines(settlement);
  if (!linesAgreeWithTotal(lines)) console.error('[Settlement] 항목 합계와 총액이 다르다', lines);

  const { landingFee, lightingFee, parkingFee, rentFee, salary, interest, total } = lines;
  const settledAt = economy.last_settled_at ?? new Date(getUtcNow()).toISOString();
  // The week is already paid. So even if the receipt can't be stored, the ledger and the mail are written.
  let isNews = true;
  await runOrLogError('[Settlement] notice storage', () => {
    isNews = addWeeklySettlementNotice({ ...lines, balance, id: txn_id || week, week, settledAt }, epoch);
  });
  // If the player already has this receipt, or if it belongs to another save, the ledger and the mail must not be written.
  if (!isNews) return;
  const fees = { landing_fee: landingFee, lighting_fee: lightingFee, parking_fee: parkingFee, rent_fee: rentFee };
  const settled_at = new Date().toISOString();
  await runOrLogError('[Settlement] history', () =>
    window.flightLogAPI.addSettlement({ interest, salary, ...fees, total, settled_at }),
  );
  changeReputationAndLoyalty(balance, salary, loanAmount > 0, settledDate);
  const entry = { type: 'SETTLEMENT', amount: -total, description: describeLines(lines, settledDate) };
  await bookCash(answer, { ...entry, key: txn_id && ledgerEntryKeyBuilders.transaction(txn_id) });
  await runOrLogError('[Settlement] mail', () => writeMail(lines));
  console.log(`[Settlement] ${settledDate}`, settlement);
  sendEventWithinPage('wl:email-added');
  triggerCloudSaveUpload();
};

export const doWeeklySettlement = async (loyalties: Loyalties): Promise<SettlementOutcome> => {
  const epoch = gameProgressStorage.getEpoch();
  return settle<Week, SettlementOutcome>(window.v1API.settleWeek(loyalties), {
    done: async (data, answer) => {
      await receiveSettlementAnswer(data, answer, epoch);
      return { confirmed: true, retryable: false };
    },
    refused: () => ({ confirmed: false, retryable: false }),
    unanswered: () => ({ confirmed: false, retryable: true }),
  });
};
