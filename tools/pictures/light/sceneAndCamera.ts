/** A place to be shown: what stands there, and from where it is seen. */
import { lightFromHex } from './colour.ts';
import { type LightSourceName, lightSourceNames } from './lightByHourAndWeather.ts';
import { RayTracer } from './rayTracer.ts';
import {
  addVectors,
  crossProduct,
  dotProduct,
  type Model,
  type Point,
  scaleVector,
  subtractVectors,
  toUnitLength,
} from './sceneModel.ts';

export interface Camera {
  readonly from: Point;
  /**
   * The point in the middle of the picture. Upright lines stay upright however high this point is, unless the camera is tilted.
   */
  readonly toward: Point;
  readonly isTilted?: boolean;
  /** How many degrees the picture spans from left to right. */
  readonly angle: number;
  /** Everything closer than this many metres is invisible, such as the wall behind which the viewer stands. */
  readonly near?: number;
}

export interface Scene {
  readonly model: Model;
  readonly camera: Camera;
  /** The directions of the suns: `highSun` is the sun by day and the moon at night, `lowSun` the sun in the evening. */
  readonly highSun: Point;
  readonly lowSun: Point;
  /** The share of the light that dust in the air catches within ten metres. It makes beams of sunlight visible. */
  readonly dust?: number;
  /** How high the hills on the horizon are, as a share of their distance. */
  readonly hills?: number;
  /** What lies far below, when the viewer flies. */
  readonly below?: 'clouds' | 'land';
}

/** A scene, prepared for tracing rays of light. */
export interface PreparedScene {
  /** `rays` finds what is seen. `lightRays` finds what light meets, and ignores things that are too small to matter. */
  readonly rays: RayTracer;
  readonly lightRays: RayTracer;
  readonly scene: Scene;
  readonly normals: Float32Array;
  readonly spots: Float32Array;
  readonly surfaces: Uint16Array;
  /** Red, green and blue of each material. */
  readonly colours: Float32Array;
  /** For each material: 0 indoors, 1 outdoors, 2 for paved ground outdoors. */
  readonly isOutdoors: Uint8Array;
  readonly gloss: Float32Array;
  readonly blur: Float32Array;
  /** For each material: the index of the light that makes it glow, or -1. `glowStrength` is how brightly it glows. */
  readonly glowLight: Int8Array;
  readonly glowStrength: Float32Array;
  readonly highSun: Point;
  readonly lowSun: Point;
}

const lightPlace = (name: LightSourceName): number => lightSourceNames.indexOf(name);

export const prepareScene = (scene: Scene): PreparedScene => {
  const { model } = scene;
  const { materials, surfaces } = model;
  const corners = Float32Array.from(model.corners);
  const rays = new RayTracer(corners);
  const isFine = (triangle: number): boolean => materials[surfaces[triangle] ?? 0]?.isFine === true;
  return {
    scene,
    rays,
    lightRays: materials.some((material) => material.isFine) ? new RayTracer(corners, isFine) : rays,
    normals: Float32Array.from(model.normals),
    spots: Float32Array.from(model.spots),
    surfaces: Uint16Array.from(surfaces),
    colours: Float32Array.from(materials.flatMap(({ colour }) => lightFromHex(colour))),
    isOutdoors: Uint8Array.from(materials, ({ outdoors }) => (outdoors === 'paved' ? 2 : outdoors ? 1 : 0)),
    gloss: Float32Array.from(materials, ({ gloss }) => gloss ?? 0),
    blur: Float32Array.from(materials, ({ blur }) => blur ?? 0.1),
    glowLight: Int8Array.from(materials, ({ glow }) => (glow ? lightPlace(glow[0]) : -1)),
    glowStrength: Float32Array.from(materials, ({ glow }) => glow?.[1] ?? 0),
    highSun: toUnitLength(scene.highSun),
    lowSun: toUnitLength(scene.lowSun),
  };
};

/** The camera's position, and the directions from which the rays of all pixels are computed. */
interface View {
  readonly from: Point;
  readonly ahead: Point;
  readonly right: Point;
  readonly up: Point;
  /** How far the middle of the picture is above the horizon, at a distance of one metre. */
  readonly rise: number;
  /** Half the width of what is seen at a distance of one metre. */
  readonly spread: number;
  readonly near: number;
}

export const computeCameraDirections = ({ from, toward, isTilted, angle, near = 0 }: Camera): View => {
  const way = subtractVectors(toward, from);
  const level: Point = [way[0], 0, way[2]];
  const right = toUnitLength(crossProduct(level, [0, 1, 0]));
  const ahead = toUnitLength(isTilted ? way : level);
  const rise = isTilted ? 0 : way[1] / Math.hypot(...level);
  return { from, ahead, right, up: crossProduct(right, ahead), rise, spread: Math.tan((angle * Math.PI) / 360), near };
};

/**
 * Returns the point at this height that the camera sees at a position in the picture. The position is given as shares of the
 * picture's width and height.
 */
export const picturePositionToScenePoint = (camera: Camera, toRight: number, down: number, height: number): Point => {
  const view = computeCameraDirections(camera);
  const across = (toRight - 0.5) * 2 * view.spread;
  const rise = view.rise - (down - 0.5) * 2 * view.spread * (9 / 16);
  const direction = addVectors(view.ahead, addVectors(scaleVector(view.right, across), scaleVector(view.up, rise)));
  return addVectors(view.from, scaleVector(direction, (height - view.from[1]) / direction[1]));
};

/** Returns where a spot of the scene is seen, as shares of the picture's width and height. */
export const scenePointToPicturePosition = (camera: Camera, spot: Point): [toRight: number, down: number] => {
  const view = computeCameraDirections(camera);
  const way = subtractVectors(spot, view.from);
  const ahead = dotProduct(way, view.ahead);
  return [
    0.5 + dotProduct(way, view.right) / ahead / view.spread / 2,
    0.5 + ((view.rise - dotProduct(way, view.up) / ahead) / view.spread / 2) * (16 / 9),
  ];
};
