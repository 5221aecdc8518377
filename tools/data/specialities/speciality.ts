/** Something that a region of the world is known for, and that a pilot brings home from there. */
export type Speciality = {
  /** The region, and a word of its own where a region has several: "JP", "JP_GLASS". Alaska is "AK". */
  readonly id: string;
  /** What a shop pays for it, in dollars. */
  readonly price: number;
  /** How often it turns up among the specialities of its region. */
  readonly weight: number;
  /** Name and description. */
  readonly ko: readonly [string, string];
  readonly en: readonly [string, string];
  readonly ja: readonly [string, string];
};
