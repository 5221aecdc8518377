/** A portrait of everybody whom the player meets. */
import { createRasterizedDrawing, createThumbnailDrawing, type Drawing } from '../drawing.ts';
import { drawPerson, type Person } from './figure.ts';
import { airportDispatchers, dispatchers } from './people/dispatchers.ts';
import { airportMechanics, mechanics } from './people/mechanics.ts';
import { aircraftDealers, fallbackPerson, personnelOfficer, shopKeepers } from './people/nonEmployees.ts';
import { officeStaff } from './people/officeStaff.ts';
import { pilots } from './people/pilots.ts';

const folders: Readonly<Record<string, Readonly<Record<string, Person>>>> = {
  'CHARACTERS/pilots': pilots,
  'CHARACTERS/dispatchers': dispatchers,
  'CHARACTERS/mechanics': mechanics,
  'CHARACTERS/hr': officeStaff,
  'CHARACTERS/general_npc/mission': airportDispatchers,
  'CHARACTERS/general_npc/hangar': airportMechanics,
  'CHARACTERS/general_npc/itemshop': shopKeepers,
  'CHARACTERS/aircraftmarket': aircraftDealers,
};

export const portraits: ReadonlyMap<string, Person> = new Map([
  ...Object.entries(folders).flatMap(([folder, people]) =>
    Object.entries(people).map(([file, person]) => [`images/${folder}/${file}`, person] as const),
  ),
  // The portrait of this pilot is also needed under another spelling of her name.
  ['images/CHARACTERS/pilots/p_sooyeon.png', pilots['p_suyeon.png'] ?? fallbackPerson],
  ['images/basic_character.png', fallbackPerson],
  ['images/HR01.png', personnelOfficer],
]);

/** Small portraits for lists. Two hundred portraits of full size would need too much of the page's memory. */
const smallPortraits = [...portraits].flatMap(([path, person]) => {
  const small = path.replace(/(pilots|dispatchers|mechanics|hr)\//, '$1/small/');
  return small === path ? [] : [createThumbnailDrawing(small, () => drawPerson(person), 0.3)];
});

export const characterDrawings: readonly Drawing[] = [
  ...smallPortraits,
  ...[...portraits].map(([path, person]) => createRasterizedDrawing(path, () => drawPerson(person))),
];
