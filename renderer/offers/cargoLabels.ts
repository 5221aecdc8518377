/**
 * Names what a cargo flight carries. An offer stores this name in one language. The name is translated when it is shown, because
 * the player might have changed the language meanwhile.
 */
import type { MissionAircraftClass } from '../../rules/records/mission.ts';
import { cargo } from '../texts/tables/cargo.ts';
import { t } from '../texts/texts.ts';

type CargoKey = keyof typeof cargo;
type CargoItem = CargoKey extends `cargo_item_${infer Item}` ? Item : never;

const MISSION_CARGO_LABEL_KEYS: Readonly<Record<MissionAircraftClass, readonly CargoItem[]>> = {
  Single: [
    'mail',
    'fresh_food',
    'fish',
    'medicine',
    'household_goods',
    'parcels',
    'electronics',
    'blood_plasma',
    'vaccines',
    'medical_specimens',
    'diagnostic_reagents',
    'emergency_medical_kits',
    'aog_small_parts',
    'avionics_replacements',
    'precision_tools',
    'diplomatic_pouch',
    'rare_ornamental_fish',
    'premium_cut_flowers',
    'professional_camera_equipment',
  ],
  Multi: [
    'mail',
    'refrigerated_food',
    'medicine',
    'equipment',
    'parcels',
    'fresh_food',
    'fish',
    'premium_chilled_meat',
    'premium_dairy',
    'premium_fresh_produce',
    'premium_tropical_fruit',
    'cherries_berries',
    'live_fish',
    'premium_seafood',
    'high_value_live_animals',
    'mobile_generators',
    'water_purification_equipment',
    'rescue_equipment',
    'emergency_communications_equipment',
    'critical_industrial_parts',
  ],
  Jet: [
    'precision_instruments',
    'precious_metals',
    'medicine',
    'electronics',
    'aircraft_parts',
    'emergency_supplies',
    'high_value_parcels',
    'semiconductor_wafers',
    'transplant_organs',
    'radiopharmaceuticals',
    'biopharmaceuticals',
    'advanced_medical_equipment',
    'precision_optics',
    'fine_art',
    'luxury_watches',
    'prototype_components',
    'server_hardware',
    'avionics',
    'turbine_parts',
    'aog_aircraft_parts',
  ],
  Airliner: [
    'container_cargo',
    'auto_parts',
    'electronics',
    'industrial_equipment',
    'bulk_medicine',
    'aircraft_components',
    'ecommerce_cargo',
    'frozen_food_bulk',
    'racehorses',
    'zoo_animals',
    'bulk_cut_flowers',
    'bulk_vaccines',
    'international_express_cargo',
    'motorsport_equipment',
    'trade_show_exhibits',
    'broadcast_equipment',
    'concert_equipment',
    'prototype_vehicles',
    'aircraft_engines',
    'satellite_components',
  ],
};

const isCargoKey = (key: string): key is CargoKey => Object.hasOwn(cargo, key);

const keyByText: ReadonlyMap<string, CargoKey> = new Map(
  Object.entries(cargo).flatMap(([key, text]) =>
    isCargoKey(key) ? [key, ...Object.values(text)].map((label) => [label, key] as const) : [],
  ),
);

/** Returns the label in the player's language. A label that isn't in the table stays as it is. */
export const localizeMissionCargoLabel = (stored: string | null | undefined): string | undefined => {
  const key = keyByText.get(stored ?? '');
  return key ? t(key) : stored || undefined;
};

export const pickCategoryCargoLabel = (missionClass: MissionAircraftClass, rng: () => number): string => {
  const items = MISSION_CARGO_LABEL_KEYS[missionClass];
  const item = items[Math.min(items.length - 1, Math.floor(rng() * items.length))];
  return item ? t(`cargo_item_${item}`) : 'Cargo';
};
