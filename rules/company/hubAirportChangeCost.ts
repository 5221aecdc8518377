/** What moving the company's hub to another airport costs, or brings in. */

export interface HubAirportChangeCost {
  /** Whole dollars, never below 0. */
  readonly amount: number;
  /** Whether the company receives the amount instead of paying it. */
  readonly isRefund: boolean;
  readonly isFree: boolean;
}

const free: HubAirportChangeCost = { amount: 0, isRefund: false, isFree: true };
const pay = (amount: number): HubAirportChangeCost => ({ amount, isRefund: false, isFree: false });
const refund = (amount: number): HubAirportChangeCost => ({ amount, isRefund: true, isFree: false });

type Moves = Readonly<Partial<Record<string, HubAirportChangeCost>>>;

/** Special prices for the first time that a company moves its hub. Moves that are missing here have their usual price. */
const firstTransfer: Moves = {
  'small to small': free,
  'medium to medium': free,
  'small to medium': pay(10_000),
  'medium to small': refund(10_000),
};

/** Moves for which the company gets money. The level of its office doesn't matter. */
const refunds: Moves = {
  'medium to small': refund(5_000),
  'large to small': refund(20_000),
  'large to medium': refund(10_000),
};

/**
 * The prices at office level 1. At higher levels, they are multiplied by the level. Moves that are missing here cost 10,000 at
 * level 1.
 */
const prices: Readonly<Partial<Record<string, number>>> = {
  'small to small': 5_000,
  'small to large': 30_000,
  'medium to large': 20_000,
};

/** Returns what it costs or brings in to move the hub. `fromType` and `toType` are types of airport, such as "small_airport". */
export const getHubTransferCost = (
  fromType: string,
  toType: string,
  officeLevel: number,
  hubTransferUsed: boolean,
): HubAirportChangeCost => {
  const move = `${fromType} to ${toType}`.replaceAll('_airport', '');
  const level = Math.min(4, Math.max(1, officeLevel));
  return (hubTransferUsed ? undefined : firstTransfer[move]) ?? refunds[move] ?? pay((prices[move] ?? 10_000) * level);
};
