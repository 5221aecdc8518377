/** Names the types of the company's transactions in the player's language. */
import { type TextKey, t } from '../../texts/texts.ts';

const labels: Readonly<Partial<Record<string, TextKey>>> = {
  NICKNAME_CHANGE: 'rename_pilot_title',
  COMPANY_NAME_CHANGE: 'rename_company_title',
  MISSION_REWARD: 'cp_tx_mission',
  MISSION: 'cp_tx_mission',
  AI_MISSION_REWARD: 'cp_tx_ai',
  SETTLEMENT: 'cp_tx_settlement',
  WEEKLY_INTEREST: 'cp_tx_interest',
  WEEKLY_SALARY: 'cp_tx_salary',
  WEEKLY_LANDING_FEE: 'cp_tx_landing',
  WEEKLY_PARKING_FEE: 'cp_tx_parking',
  WEEKLY_RENT: 'cp_tx_rent',
  LOAN_TAKEN: 'cp_tx_loan_taken',
  LOAN_REPAID: 'cp_tx_loan_repaid',
  LOAN_REPAID_PARTIAL: 'cp_tx_loan_partial',
  AIRCRAFT_PURCHASE: 'cp_tx_ac_buy',
  AIRCRAFT_BUY_USED: 'cp_tx_ac_buy_used',
  AIRCRAFT_SELL: 'cp_tx_ac_sell',
  ITEM_BUY: 'cp_tx_item_buy',
  ITEM_SELL: 'cp_tx_item_sell',
  HUB_TRANSFER: 'cp_tx_hub_xfer',
  HIRE_CONTRACT: 'cp_tx_hire',
  OFFICE_UPGRADE: 'cp_tx_office',
  HUB_INVEST: 'cp_tx_hub_invest',
  AIRCRAFT_LEASE: 'cp_tx_lease',
  MAINTENANCE: 'cp_tx_maintenance',
  MAINTENANCE_REFUND: 'cp_tx_maintenance_refund',
  AIRCRAFT_RELOCATION: 'cp_tx_relocation',
  TRAVEL: 'cp_tx_travel',
  ferry: 'cp_tx_travel',
  TRAVEL_FUEL: 'cp_tx_travel_fuel',
  EMPLOYEE_RELOCATION: 'cp_tx_employee_relocation',
  AIRCRAFT_CRAFT: 'cp_tx_craft',
  CHECK_RIDE_FEE: 'cp_tx_check_ride',
  EMPLOYEE_BONUS: 'cp_tx_bonus',
  EMPLOYEE_ENHANCE: 'cp_tx_enhance',
  EMPLOYEE_PROMOTION: 'cp_tx_promotion',
  EMPLOYEE_SKILL_REROLL: 'cp_tx_skill_reroll',
  AIRCRAFT_LEASE_RENEWAL: 'cp_tx_lease_renewal',
  DEV_GRANT: 'cp_tx_dev_grant',
  income: 'cp_tx_income',
};

export const translateTransactionType = (type: string): string => {
  const label = Object.hasOwn(labels, type) ? labels[type] : undefined;
  return label ? t(label) : type;
};
