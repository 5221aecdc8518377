/** What moving the company's hub to another airport costs, or brings in. */

export interface HubTransferCost {
  /** Whole dollars, never below 0. */
  readonly amount: number;
  /** The company receives the amount. */
  readonly isRefund: boolean;
  readonly isFree: boolean;
}

const free: HubTransferCost = { amount: 0, isRefund: false, isFree: true };
const pay = (amount: number): HubTransferCost => ({ amount, isRefund: false, isFree: false });
const refund = (amount: number): HubTransferCost => ({ amount, isRefund: true, isFree: false });

type Moves = Readonly<Partial<Record<string, HubTransferCost>>>;

/** A company's first transfer; other moves cost what they always do. */
const firstTransfer: Moves = {
  'small to small': free,
  'medium to medium': free,
  'small to medium': pay(10_000),
  'medium to small': refund(10_000),
};

/** Whatever the size of the office. */
const refunds: Moves = {
  'medium to small': refund(5_000),
  'large to small': refund(20_000),
  'large to medium': refund(10_000),
};

/** For each level of the office; any other move costs 10,000. */
const prices: Readonly<Partial<Record<string, number>>> = {
  'small to small': 5_000,
  'small to large': 30_000,
  'medium to large': 20_000,
};

/** Takes the types of the two airports, such as "small_airport". */
export const getHubTransferCost = (
  fromType: string,
  toType: string,
  officeLevel: number,
  hubTransferUsed: boolean,
): HubTransferCost => {
  const move = `${fromType} to ${toType}`.replaceAll('_airport', '');
  const level = Math.min(4, Math.max(1, officeLevel));
  return (hubTransferUsed ? undefined : firstTransfer[move]) ?? refunds[move] ?? pay((prices[move] ?? 10_000) * level);
};
