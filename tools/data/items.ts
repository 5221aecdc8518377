/** Every item of the game. */
import type { ItemDefinition } from '../../rules/records/items.ts';
import { aircraftBlueprintItems } from './items/aircraftBlueprintItems.ts';
import { consumableItems } from './items/consumableItems.ts';
import { africanProducts } from './specialities/africanProducts.ts';
import { asianProducts } from './specialities/asianProducts.ts';
import { europeanProducts } from './specialities/europeanProducts.ts';
import { northAmericanProducts } from './specialities/northAmericanProducts.ts';
import { oceanianProducts } from './specialities/oceanianProducts.ts';
import type { RegionalProduct } from './specialities/regionalProduct.ts';
import { southAmericanProducts } from './specialities/southAmericanProducts.ts';

const regional = ({ id, price, weight, ko, en, ja }: RegionalProduct): ItemDefinition => ({
  item_id: `ITM_REG_${id}`,
  item_type: 'REGIONAL',
  category: 'REGIONAL',
  grade: null,
  region_code: id.slice(0, 2),
  // Buying must cost more than selling brings, or players could earn money by doing both.
  buy_price: price * 2,
  sell_price: price,
  effect_type: null,
  effect_value: null,
  drop_weight: weight,
  in_use: 1,
  name_kr: ko[0],
  name_en: en[0],
  name_jp: ja[0],
  description: ko[1],
  description_en: en[1],
  description_jp: ja[1],
});

export const items: readonly ItemDefinition[] = [
  ...consumableItems,
  ...aircraftBlueprintItems,
  ...[
    ...africanProducts,
    ...asianProducts,
    ...europeanProducts,
    ...northAmericanProducts,
    ...oceanianProducts,
    ...southAmericanProducts,
  ].map(regional),
];
