/**
 * The player's own desk, as the player sees it. The page draws steam over the cup, so the cup has a fixed place in the picture.
 */

import { type Camera, picturePositionToScenePoint } from '../../light/sceneAndCamera.ts';
import { type Material, type Model, type Point, subtractVectors } from '../../light/sceneModel.ts';
import { ball, box, curvedSurface, lathedShape, rectangle, tube } from '../../light/sceneShapes.ts';
import type { Aeroplane } from '../../things/aeroplane.ts';
import { deskLamp, laptop, modelPlane, mug, papers, pens } from '../../things/deskware.ts';
import { books, chromeMaterial, framedPicture, mattBlack, plant, satinFinish } from '../../things/furniture.ts';
import { approachChart, logbook, poster, screenMap } from '../../things/wallAndMonitorPictures.ts';

/**
 * What an office has to choose for its version of the desk. The lengths are in the scene's units,
 * while the first two numbers of the cup are shares of the picture.
 */
interface PlayerDesk {
  /**
   * It must be the camera with which the picture is taken, since both the cup and the desk are
   * placed from it.
   */
  readonly camera: Camera;
  readonly top: Material;
  readonly body: Material;
  /**
   * Where the cup's rim is in the picture, as shares of its width and height, and the height in metres at which the cup stands.
   */
  readonly cup: readonly [toRight: number, down: number, height: number];
  readonly cupColour: string;
  readonly plane: Aeroplane;
  /** How far the desk's middle is from the viewer. */
  readonly distance: number;
  /** How far to the right of the middle the laptop and the photograph stand. */
  readonly laptopAt: number;
  /**
   * Measured from the desk's middle, like laptopAt. The photograph stands on the raised board and
   * not on the desk top.
   */
  readonly photoAt: number;
}

/**
 * The height of the upper surface. The top is 0.04 thick and hangs below this value, so things
 * placed at deskHeight rest on it.
 */
const deskHeight = 0.74;
/**
 * Added to find the rim and taken off again to find the foot. The rim meets its place in the
 * picture as long as mug draws a cup of this height.
 */
const cupHeight = 0.095;

/** A captain's cap. */
const cap = (model: Model, at: Point, turn: number): void =>
  model.put({ x: at[0], y: at[1], z: at[2], turn }, () => {
    const cloth = satinFinish('#2b3552');
    // The profile is a list of pairs of radius and height. It widens from 0.088 at the bottom to
    // 0.135 and ends at radius 0, which closes the crown.
    lathedShape(
      model,
      cloth,
      [0, 0, 0],
      [
        [0.088, 0],
        [0.09, 0.045],
        [0.135, 0.085],
        [0.125, 0.098],
        [0, 0.108],
      ],
      26,
    );
    // The band's radii are about 2 mm larger than the cloth's at the same height, otherwise the
    // cloth would hide it.
    lathedShape(
      model,
      { colour: '#c79b5a', gloss: 0.2, blur: 0.2 },
      [0, 0.012, 0],
      [
        [0.0905, 0],
        [0.0915, 0.016],
      ],
      26,
    );
    // Thirteen points on an arc from -0.85 to 0.85 radians, with its middle at the front. For step
    // 6 the angle is 0, which gives x = 0 and z = radius, and there the drop has its full effect.
    const arc = (radius: number, drop: number): Point[] =>
      Array.from({ length: 13 }, (_, step) => {
        const angle = ((step / 12) * 1.7 - 0.85) as number;
        return [Math.sin(angle) * radius, 0.006 - drop * Math.cos(angle), Math.cos(angle) * radius];
      });
    // The peak is stretched between two arcs. The inner one has the cap's bottom radius of 0.088
    // so that it joins the cloth, and the outer one reaches 0.142 and dips slightly at the front.
    curvedSurface(model, { ...mattBlack, gloss: 0.12 }, [arc(0.088, 0), arc(0.142, 0.004)]);
    ball(model, { colour: '#e0b768', gloss: 0.25, blur: 0.2 }, [0, 0.052, 0.095], [0.02, 0.014, 0.005], 8);
  });

const sunglasses = (model: Model, at: Point, turn: number): void =>
  model.put({ x: at[0], y: at[1], z: at[2], turn }, () => {
    for (const side of [-1, 1]) {
      // The centre is as high as the lens's half height, 0.022, so the lens just touches the
      // surface it stands on.
      ball(model, { colour: '#3c3648', gloss: 0.3, blur: 0.03 }, [side * 0.036, 0.022, 0], [0.03, 0.022, 0.004], 10);
      tube(
        model,
        chromeMaterial,
        [
          [side * 0.064, 0.028, 0],
          [side * 0.06, 0.016, -0.11],
        ],
        0.0018,
        5,
      );
    }
    tube(
      model,
      chromeMaterial,
      [
        [-0.01, 0.03, 0],
        [0.01, 0.03, 0],
      ],
      0.0018,
      5,
    );
  });

export const playerDesk = (
  model: Model,
  { camera, top, body, cup, cupColour, plane, distance, laptopAt, photoAt }: PlayerDesk,
): void => {
  const [toRight, down, stands] = cup;
  // Shares of the picture fix a direction from the camera but no distance. The height of the rim
  // settles it, which is why the cup's height is added to the height it stands at.
  const rim = picturePositionToScenePoint(camera, toRight, down, stands + cupHeight);
  const [x, , near] = camera.from;
  // The distance is taken straight along z, so this holds for a camera that looks towards negative
  // z, as both offices have it.
  const middle = near - distance;
  model.put({ x, z: middle }, () => {
    box(model, top, [0, deskHeight - 0.04, 0.16], [2.7, 0.04, 1.26], 0.014);
    for (const side of [-1, 1]) box(model, body, [side * 1.25, 0, 0], [0.06, deskHeight - 0.04, 0.8], 0.01);
    // A raised board along the back, for books and decorations.
    const raised = stands > deskHeight ? stands : deskHeight + 0.14;
    // A cup that stands higher than the desk sets the height of the board, so that it can stand on
    // it. At 0.74 it stands on the desk itself, and the board gets 0.74 + 0.14 = 0.88.
    box(model, top, [0, raised - 0.025, -0.36], [2.6, 0.025, 0.22], 0.008);
    // The supports end 0.02 below the board's top, but the board is 0.025 thick. They reach 5 mm
    // into it, so no gap shows.
    for (const side of [-1.1, -0.2, 1.1])
      box(model, body, [side, deskHeight, -0.36], [0.03, raised - deskHeight - 0.02, 0.2], 0.004);
    modelPlane(model, [-0.34, raised, -0.36], plane, 0.3, 50);
    plant(model, [0.92, raised, -0.36], 0.3, 5, '#e4c38e');
    model.put({ x: -0.92, y: raised, z: -0.37 }, () => books(model, -0.2, 0.14, 0.2, 8));
    model.put({ x: photoAt, y: raised + 0.11, z: -0.4, turn: -6, lean: -10 }, () =>
      framedPicture(model, [0, 0, 0], [0.15, 0.2], poster(1), mattBlack),
    );

    model.put({ y: deskHeight }, () => {
      // A thin slab with a picture on it. The picture lies half a millimetre above the slab, so
      // the two surfaces do not coincide. It starts at the near left corner and runs to the right
      // and away from the viewer.
      const flat = (at: Point, [width, depth]: readonly [number, number], picture: string, turn: number, colour: string) =>
        model.put({ x: at[0], y: at[1], z: at[2], turn }, () => {
          box(model, satinFinish(colour), [0, 0, 0], [width, 0.005, depth]);
          rectangle(model, { colour, picture }, [-width / 2, 0.0055, depth / 2], [width, 0, 0], [0, 0, -depth]);
        });
      flat([laptopAt + 0.03, 0, 0.24], [0.42, 0.28], logbook(), 3, '#efe7d6');
      flat([laptopAt - 0.42, 0, 0.16], [0.2, 0.29], approachChart(), 14, '#eef0ea');
      // This chart overlaps the one before it, as their centres are 0.18 apart and both are 0.2
      // wide. The extra millimetre puts it on top.
      flat([laptopAt - 0.6, 0.001, 0.22], [0.2, 0.29], approachChart(), 2, '#eef0ea');
      // From here on only the laptop follows laptopAt. The cap, the sunglasses and the rest keep
      // fixed places, so a large laptopAt can push the laptop or the logbook into them.
      cap(model, [0.56, 0, 0.2], -24);
      sunglasses(model, [0.34, 0, 0.34], 24);
      tube(
        model,
        satinFinish('#2b3552'),
        [
          [0.1, 0.013, 0.3],
          [0.24, 0.013, 0.22],
        ],
        0.005,
        7,
      );
      model.put({ x: laptopAt, z: -0.08, turn: -4 }, () => laptop(model, screenMap()));
      deskLamp(model, [-0.98, 0, -0.08], 0, '#c4765e');
      pens(model, [0.86, 0, -0.12]);
      papers(model, [0.96, 0, 0.16], -16);
    });
  });
  // The rim is already a point in the scene, so the cup is added outside the desk's group, which
  // would shift it a second time. Taking off the cup's height gives the point where it stands.
  mug(model, subtractVectors(rim, [0, cupHeight, 0]), cupColour);
};
