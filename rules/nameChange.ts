/** The player's name and his company's can be changed for money. */

/** Dollars. */
export const NAME_CHANGE_COST = { nickname: 100_000, company_name: 300_000 } as const;

export type NameChangeTarget = keyof typeof NAME_CHANGE_COST;

export const LONGEST_NAME = 25;
export const SHORTEST_NAME: Readonly<Record<NameChangeTarget, number>> = { nickname: 2, company_name: 1 };

/** As a reader counts: each emoji is one. */
export const countCharacters = (name: string): number => [...name].length;
