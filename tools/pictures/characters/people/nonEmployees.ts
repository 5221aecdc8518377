/** People at the airports who can't be hired, and two people whose portraits are shown in place of missing ones. */
import type { Person } from '../figure.ts';
import { apron, shirtWithNameCard, suit } from '../outfits.ts';
import { eyes, hair, skin } from './bodyColours.ts';

// biome-ignore format: a person takes three lines
export const shopKeepers: Readonly<Record<string, Person>> = {
  'smallairport_shop.png': { face: { skin: skin.fair, iris: eyes.green, mouth: 'smile', brows: 'kind', marks: ['lines'], breadth: 1.03 },
    hair: { front: 'loose', back: 'topBun', colour: hair.silver },
    outfit: apron('#5c7a58', '#f0e2cc', '#6a5548', '#8a5a3c'), far: 'open', build: 'sturdyWoman', wears: [['roundGlasses', '#b9824a']] },
  'mediumairport_shop.png': { face: { male: true, skin: skin.brown, iris: eyes.brown, mouth: 'grin', brows: 'raised' },
    hair: { front: 'curlyTop', colour: hair.black },
    outfit: apron('#2f6f78', '#f4ead8', '#4a4658', '#e08a5a'), far: 'open' },
  'largeairport_shop.png': { face: { skin: skin.warm, iris: eyes.dark, mouth: 'smile', brows: 'soft' },
    hair: { front: 'airy', back: 'ponytail', colour: hair.umber },
    outfit: apron('#34384c', '#f6f2ea', '#34384c', '#c9ccd6'), far: 'open', wears: [['studs', '#e8b659']] },
};

// biome-ignore format: a person takes three lines
export const aircraftDealers: Readonly<Record<string, Person>> = {
  'small_aircraft_dealer.png': { face: { male: true, skin: skin.warm, iris: eyes.blue, mouth: 'grin', brows: 'raised', marks: ['lines'], breadth: 1.04 },
    hair: { front: 'parted', colour: hair.honey }, beard: 'moustache',
    outfit: suit('#a5764a', '#f6e8d0', 'open', '', 'jeans', '#4a5f86'), holds: [['keys', '#c9ccd6']], near: 'hip', build: 'sturdyMan' },
  'medium_aircraft_dealer.png': { face: { skin: skin.tan, iris: eyes.hazel, mouth: 'smile', brows: 'raised', lips: '#b8404c' },
    hair: { front: 'swept', back: 'lob', colour: hair.ebony },
    outfit: suit('#2f6a72', '#f8f0e4', 'open', '', 'trousers'), holds: [['keys', '#e8b659']], near: 'pocket' },
  'large_aircraft_dealer.png': { face: { male: true, skin: skin.pale, iris: eyes.grey, mouth: 'smirk', brows: 'soft', nose: 'long' },
    hair: { front: 'slick', colour: hair.silver },
    outfit: suit('#2a3150', '#f4f4f8', 'tie', '#8a3f52'), holds: [['tablet', '#3a3c4e']], far: 'open' },
};

/** Stands in for everybody who has no portrait. */
export const fallbackPerson: Person = {
  face: { skin: skin.warm, iris: eyes.grey, mouth: 'smile', brows: 'soft' },
  hair: { front: 'pixie', back: 'nape', colour: '#7d86a0' },
  outfit: shirtWithNameCard('#dfe4ee', '#5a6788', '#93a2c4', 'long'),
};

export const personnelOfficer: Person = {
  face: { skin: skin.olive, iris: eyes.hazel, mouth: 'smile', brows: 'soft' },
  hair: { front: 'sidePart', back: 'lowBun', colour: hair.brown },
  outfit: suit('#4a5578', '#f4f0ea', 'scarf', '#c98a9a', 'skirt'),
  holds: [['folder', '#d9a95e']],
};
