/** Something that a region of the world is known for, and that a pilot brings home from there. */
export type RegionalProduct = {
  /** The region's code, followed by a word if the region has several: "JP", "JP_GLASS". Alaska is "AK". */
  readonly id: string;
  /** What a shop pays for it, in dollars. */
  readonly price: number;
  /** How often pilots find it, compared with the other products of its region. */
  readonly weight: number;
  /** The name and the description. */
  readonly ko: readonly [string, string];
  readonly en: readonly [string, string];
  readonly ja: readonly [string, string];
};
