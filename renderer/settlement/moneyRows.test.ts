import { expect, test } from 'vitest';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { type CurrentStaffAircraftAndLevel, receiptLines } from './crewFlightReceiptLines.ts';
import type { CrewFlightReceipt } from './crewFlightReceipts.ts';
import type { FlownFlight } from './flownFlight.ts';
import { type MoneyRow, moneyRows } from './moneyRows.ts';

const amountOf = ({ value }: MoneyRow): number => Number(value.replace('−', '-').replace(/[+$,]/g, ''));
const sum = (rows: readonly MoneyRow[], ...kinds: MoneyRow['kind'][]) =>
  rows.filter(({ kind }) => kinds.includes(kind)).reduce((total, row) => total + amountOf(row), 0);

const flight = castPartialObject<FlownFlight>({
  mission: castPartialObject({ fuelCouponDisc: 0.1 }),
  rates: { region: 0.1, isFromHub: true, levelPay: 0.05, levelFuelDiscount: 0.05 },
  captain: null,
  copilot: null,
  dispatcher: null,
  departure: null,
  isSecondLeg: false,
  dispatcherPayBonus: 0,
  crewAmounts: {
    userLv5Amt: 50,
    lv15AiAmt: 0,
    captainP0PAmt: 30,
    captainOtherAmt: 0,
    copilotP0PAmt: 0,
    copilotOtherAmt: 0,
    dispatcherBonusAmt: 12,
  },
});
const settlement: ServerSettlement = {
  base_reward: 1000,
  region_bonus: 100,
  continent_bonus: 0,
  weather_bonus: 300,
  airport_bonus_after_premium: 500,
  reward_after_premium: 2000,
  is_critical: false,
  fuel_cost: 120,
  landing_fee: 73,
  lighting_fee: 10,
  net_earned: 1880,
  reputation_delta: 0,
  xp_gained: 0,
};

test.each([
  ['more than the named bonuses', {}],
  ['less than the named bonuses', { reward_after_premium: 1700, net_earned: 1580 }],
  ['exactly the named bonuses', { reward_after_premium: 1900, net_earned: 1780 }],
  ['twice the sum', { is_critical: true, net_earned: 3880 }],
  [
    'nothing, but charges for the fuel',
    { base_reward: 0, region_bonus: 0, weather_bonus: 0, airport_bonus_after_premium: 0, net_earned: -120 },
  ],
])("the lines of a flight's receipt always add up to the pay (the server pays %s)", (_, paid) => {
  const settled = { ...settlement, ...paid };
  const alone = { ...flight, crewAmounts: { ...flight.crewAmounts, userLv5Amt: 0, captainP0PAmt: 0, dispatcherBonusAmt: 0 } };
  for (const flown of [flight, alone]) {
    const rows = moneyRows(flown, settled);
    const factor = rows.some(({ kind }) => kind === 'critical') ? 2 : 1;
    expect(sum(rows, 'income') * factor + sum(rows, 'cost')).toBe(settled.net_earned);
    expect(sum(rows, 'weekly')).toBe(-83);
  }
});

const nobody: CurrentStaffAircraftAndLevel = { employees: [], aircraft: undefined, playerLevel: 20 };
const row = castPartialObject<CrewFlightReceipt>({
  reward: 900,
  server_session_id: 's',
  base_amt: 700,
  lv15_amt: 35,
  fuel_amt: 100,
  region_amt: 70,
  weather_amt: null,
  mission_type: 'PAX',
  distance_nm: 100,
  load_factor: 0.5,
});
const oldRow = { ...row, server_session_id: null, base_amt: null, fuel_amt: null, lv15_amt: null, region_amt: null };
const jet = castPartialObject<NonNullable<CurrentStaffAircraftAndLevel['aircraft']>>({
  category: 'Jet',
  cargo_capacity_kg: 1000,
});
const captain = castPartialObject<CurrentStaffAircraftAndLevel['employees'][number]>({ hired_id: 1, role: 'PILOT', skills: [] });
const company: CurrentStaffAircraftAndLevel = { ...nobody, aircraft: jet, employees: [captain] };

test.each<[string, CrewFlightReceipt, CurrentStaffAircraftAndLevel, number | null]>([
  ['adds up to the pay if the server has settled the flight', row, nobody, 900],
  ['shows no amounts if the server has sent only some of them', { ...row, fuel_amt: null }, nobody, null],
  ["shows the sum of its lines if the server hasn't settled the flight", { ...row, server_session_id: null }, nobody, 705],
  ['shows the stored sum if the crew and the aircraft no longer exist', oldRow, nobody, 900],
  // 4 passengers at 1.85 dollars for each nautical mile, and 5 % for the player's level.
  ['uses the present rules if the flight is from an old save', { ...oldRow, pilot_hired_id: 1 }, company, 777],
  // 500 kg at 0.0042 dollars for each nautical mile, and 5 % for the player's level.
  ['uses cargo rates for a VIP flight from an old save', { ...oldRow, mission_type: 'VIP', pilot_hired_id: 1 }, company, 221],
])("the receipt for a hired crew's flight %s", (_, receipt, context, total) => {
  const lines = receiptLines(receipt, context);
  expect(lines?.total ?? null).toBe(total);
  if (lines) expect(sum(lines.rows, 'income', 'cost')).toBe(total);
});
