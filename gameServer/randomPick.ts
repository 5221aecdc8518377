/**
 * Chooses an item from a list at random. The higher its weight, the likelier an item is chosen. Returns undefined for an empty
 * list.
 */

export const pickRandomByWeight = <Item>(
  items: readonly Item[],
  weightOf: (item: Item) => number,
  rng: () => number,
): Item | undefined => {
  let rest = rng() * items.reduce((sum, item) => sum + weightOf(item), 0);
  const drawn = items.find((item) => {
    rest -= weightOf(item);
    return rest < 0;
  });
  return drawn ?? items.at(-1);
};

export const pickRandomOne = <Item>(items: readonly Item[], rng: () => number): Item | undefined =>
  pickRandomByWeight(items, () => 1, rng);
