/** Outfits from the collar to the shoes, such as the uniform of a captain. */
import { rankRings, type Sleeve } from './arms.ts';
import type { Tailor } from './clothesFitting.ts';
import { drawBelt, drawSkirt, drawTrousers, type Footwear } from './lowerClothes.ts';
import * as tops from './upperClothes.ts';

/** The parts of an outfit as SVG. `neck` holds what is worn around the neck, such as a tie. */
interface Worn {
  /**
   * `drawPerson` paints `legs`, `top` and `neck` in this order, with the skin of the neck between
   * the last two. A collar or tie in `top` would therefore disappear behind the neck.
   */
  readonly legs: string;
  readonly top: string;
  readonly neck: string;
  /**
   * Not SVG but a description, which `drawPerson` hands to both arms, because their shape depends
   * on the pose.
   */
  readonly sleeve: Sleeve;
}
interface Wearer {
  readonly tailor: Tailor;
  readonly female: boolean;
  readonly skin: string;
}
/**
 * The functions below take colours and choices first and return an `Outfit`, which draws once the
 * wearer is known. One outfit can therefore serve people of different builds.
 */
export type Outfit = (wearer: Wearer) => Worn;

const gold = '#e8b659';
const steel = '#c3c7d4';
const white = '#eef0f5';
export const pilotUniformColour = '#2e3c66';
const tieColour = '#1f2745';

type Legs = 'trousers' | 'skirt' | 'jeans';
/**
 * Picks the drawing for the lower half. A skirt shows the wearer's skin below it, `jeans` keeps
 * its own cut, and `trousers` becomes the `pressed` cut.
 */
const legsOf = ({ tailor, female, skin }: Wearer, kind: Legs, colour: string, footwear?: Footwear): string => {
  // Without `footwear`, a woman gets pumps and a man oxfords, in the default shoe colour.
  const elegant: Footwear = footwear ?? { shoes: female ? 'pumps' : 'oxfords' };
  if (kind === 'skirt') return drawSkirt(tailor, colour, skin, elegant);
  return drawTrousers(tailor, colour, kind === 'jeans' ? 'jeans' : 'pressed', elegant);
};

/**
 * The rank reaches the picture through the rings on the sleeves; `firstOfficer` shows it on the
 * shoulders instead.
 */
export const captain =
  (rank: 3 | 4 = 4, legs: Legs = 'trousers'): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    return {
      legs: legsOf(wearer, legs, pilotUniformColour),
      top: tops.jacket(tailor, { female, colour: pilotUniformColour, shirt: white, metal: gold }, 'double'),
      neck: tops.tie(tailor, tieColour) + tops.collar(tailor, white) + tops.pilotWings(tailor, gold),
      sleeve: { colour: pilotUniformColour, length: 'long', cuff: white, trim: rankRings(rank, gold) },
    };
  };

export const firstOfficer =
  (rank: 2 | 3 = 3, length: Sleeve['length'] = 'short', legs: Legs = 'trousers'): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    // The pockets are handed to the shirt as extra detail, while the epaulettes are added after it
    // and so lie on top.
    const shirt = tops.shirt(
      tailor,
      { female, colour: pilotUniformColour, shirt: white, metal: gold },
      tops.chestPockets(tailor, white),
    );
    // The belt belongs to `legs`, so it is painted over the trousers but before the shirt.
    return {
      legs: legsOf(wearer, legs, pilotUniformColour) + drawBelt(tailor, '#2a2430', gold),
      top: shirt + tops.epaulettes(tailor, pilotUniformColour, gold, rank),
      neck: tops.tie(tailor, tieColour) + tops.collar(tailor, white) + tops.pilotWings(tailor, gold, 74, 142),
      sleeve: { colour: white, length },
    };
  };

/** An outfit for pilots who land in the wilderness, where nobody wears a tie. */
export const bushPilot =
  (colour: string, fur: string | undefined, shirt = '#e9e4da', trousers = '#4d4a56'): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    // The explicit boots replace the elegant shoes that `legsOf` would choose. With no tie or
    // collar, `neck` holds just the wings, moved to a place that suits the jacket.
    return {
      legs: legsOf(wearer, 'jeans', trousers, { shoes: 'boots', shoeColour: '#5b3d33' }),
      top: tops.bomberJacket(tailor, { female, colour, shirt, metal: steel }, fur),
      neck: tops.pilotWings(tailor, gold, 92, 168),
      sleeve: { colour, length: 'long' },
    };
  };

/**
 * `legColour` falls back to the colour of the jacket, which makes a matching suit. Pass it to
 * combine the jacket with other trousers.
 */
export const suit =
  (
    colour: string,
    shirt: string,
    around: 'tie' | 'bow' | 'open' | 'scarf',
    accent: string,
    legs: Legs = 'trousers',
    legColour = colour,
  ): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    // The entries are functions, so just the chosen neckwear is drawn. The tie comes before the
    // collar, which then covers its upper end.
    const neck = {
      tie: () => tops.tie(tailor, accent) + tops.collar(tailor, shirt),
      bow: () => tops.bowTie(tailor, accent),
      open: () => tops.openCollar(tailor, shirt),
      scarf: () => tops.scarf(tailor, accent),
    }[around]();
    // With jeans the shoes are brown oxfords for everyone. In the other cases `undefined` leaves
    // the choice to `legsOf`.
    return {
      legs: legsOf(wearer, legs, legColour, legs === 'jeans' ? { shoes: 'oxfords', shoeColour: '#6b4632' } : undefined),
      top: tops.jacket(tailor, { female, colour, shirt, metal: around === 'open' ? '#5b4a44' : gold }, female ? 'one' : 'row'),
      neck,
      sleeve: { colour, length: 'long', cuff: shirt },
    };
  };

/**
 * `accent` colours the tie of a vest or the lanyard of the other two, and also the sneakers,
 * unless `footwear` is given.
 */
export const knitwear =
  (
    kind: 'jumper' | 'cardigan' | 'vest',
    colour: string,
    shirt: string,
    trousers: string,
    accent = '#b9567a',
    footwear?: Footwear,
  ): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    const top = tops.knittedTop(tailor, { female, colour, shirt, metal: gold }, kind === 'cardigan', kind === 'vest');
    // A vest has no sleeves, so a whole shirt is drawn beneath it and the arms take the shirt's
    // colour. For a jumper or cardigan the knitted top stands alone and the arms take `colour`.
    return {
      legs: legsOf(wearer, 'jeans', trousers, footwear ?? { shoes: 'sneakers', shoeColour: accent }),
      top: kind === 'vest' ? tops.shirt(tailor, { female, colour, shirt, metal: gold }) + top : top,
      neck:
        (kind === 'vest' ? tops.tie(tailor, accent) + tops.collar(tailor, shirt) : tops.openCollar(tailor, shirt)) +
        (kind === 'vest' ? '' : tops.lanyard(tailor, accent)),
      sleeve: kind === 'vest' ? { colour: shirt, length: 'rolled', sewn: false } : { colour, length: 'long' },
    };
  };

export const shirtWithNameCard =
  (shirt: string, trousers: string, accent: string, length: Sleeve['length'] = 'rolled', legs: Legs = 'trousers'): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    // The shirt is the outermost layer here, so one colour serves as both `colour` and `shirt`.
    return {
      legs: legsOf(wearer, legs, trousers) + drawBelt(tailor, '#3a2a2c', steel),
      top: tops.shirt(tailor, { female, colour: shirt, shirt, metal: steel }),
      neck: tops.openCollar(tailor, shirt) + tops.lanyard(tailor, accent),
      sleeve: { colour: shirt, length },
    };
  };

/**
 * When `tied`, the arms show the short sleeves of the shirt and the name tag is left out. The legs
 * skip `legsOf`, which has no way to ask for the loose cut.
 */
export const overall =
  (colour: string, tied = false, shirt = '#e4dfd6'): Outfit =>
  ({ tailor, female }) => ({
    legs: drawTrousers(tailor, colour, 'loose', { shoes: 'boots', shoeColour: '#5b4036' }),
    top: tops.overall(tailor, { female, colour, shirt, metal: steel }, tied),
    neck: tied ? '' : tops.nameTag(tailor, '#f4ead8'),
    sleeve: { colour: tied ? shirt : colour, length: tied ? 'short' : 'rolled' },
  });

/**
 * `colour` is that of the apron, which is painted over a complete shirt. The sleeves take the
 * shirt's colour.
 */
export const apron =
  (colour: string, shirt: string, trousers: string, shoeColour: string): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    return {
      legs: legsOf(wearer, 'jeans', trousers, { shoes: 'sneakers', shoeColour }),
      top: tops.shirt(tailor, { female, colour, shirt, metal: gold }) + tops.apron(tailor, colour, gold),
      neck: tops.openCollar(tailor, shirt),
      sleeve: { colour: shirt, length: 'rolled' },
    };
  };

/**
 * The safety vest lies over a complete shirt. As with the knitted vest, the sleeves belong to the
 * shirt, hence its colour and `sewn: false`.
 */
export const rampWorker =
  (vest: string, shirt: string, trousers: string): Outfit =>
  (wearer) => {
    const { tailor, female } = wearer;
    return {
      legs: legsOf(wearer, 'jeans', trousers, { shoes: 'boots', shoeColour: '#4a3a36' }),
      top: tops.shirt(tailor, { female, colour: vest, shirt, metal: steel }) + tops.safetyVest(tailor, vest, female),
      neck: tops.openCollar(tailor, shirt),
      sleeve: { colour: shirt, length: 'rolled', sewn: false },
    };
  };
