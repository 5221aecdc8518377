/** Lists the aircraft that the company can build from blueprints at the hub. */

type CraftKey = 'C172' | 'SF50' | 'PC12';

export type CraftableAircraft = {
  readonly key: CraftKey;
  /** The id of the aircraft type in the catalogue. */
  readonly aircraftId: string;
  /** The price in dollars that the dialog shows. The server decides what is charged. */
  readonly price: number;
  readonly blueprints: readonly string[];
  /** The name that is shown when the catalogue has none for the type. */
  readonly fallbackName: string;
};

const blueprints = (key: CraftKey, ...parts: string[]): string[] => parts.map((part) => `ITM_BP_${key}_${part}`);

export const CRAFT_DEFS: readonly CraftableAircraft[] = [
  {
    key: 'C172',
    aircraftId: 'SP002',
    price: 10_000,
    blueprints: blueprints('C172', 'ENGINE', 'PROP', 'BODY', 'GEAR'),
    fallbackName: 'Cessna 172 Skyhawk',
  },
  {
    key: 'SF50',
    aircraftId: 'JT001',
    price: 30_000,
    blueprints: blueprints('SF50', 'ENGINE', 'AVIONICS', 'BODY', 'GEAR'),
    fallbackName: 'Vision Jet G2',
  },
  {
    key: 'PC12',
    aircraftId: 'TP006',
    price: 100_000,
    blueprints: blueprints('PC12', 'ENGINE', 'PROP', 'BODY', 'GEAR', 'AVIONICS'),
    fallbackName: 'Pilatus PC-12',
  },
];
