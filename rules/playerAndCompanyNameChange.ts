/** The prices and rules for changing the name of the player or of the company. */

/** The price in dollars. */
export const NAME_CHANGE_COST = { nickname: 100_000, company_name: 300_000 } as const;

export type NameChangeTarget = keyof typeof NAME_CHANGE_COST;

export const MAX_NAME_LENGTH = 25;
export const MIN_NAME_LENGTH: Readonly<Record<NameChangeTarget, number>> = { nickname: 2, company_name: 1 };

/** Counts a simple emoji as one character, unlike `length`. */
export const countCharacters = (name: string): number => [...name].length;
