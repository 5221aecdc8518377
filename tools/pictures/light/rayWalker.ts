/** Follows a ray of light to the surface that it meets, and remembers the spot and the material. */
import type { PreparedScene } from './sceneAndCamera.ts';

const tiny = 1e-3;

export class RayWalker {
  /**
   * Where the ray has arrived: three numbers for the position, a little above the surface, and three for the surface's normal.
   */
  readonly spot = new Float64Array(6);
  material = 0;
  private state = 0x2545f491;
  private readonly prepared: PreparedScene;

  constructor(prepared: PreparedScene) {
    this.prepared = prepared;
  }

  random(): number {
    let { state } = this;
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    this.state = state;
    return (state >>> 0) / 0x100000000;
  }

  /** Follows a ray to the first surface that it meets. Returns false when the ray leaves the scene. */
  follow(ox: number, oy: number, oz: number, dx: number, dy: number, dz: number): boolean {
    const { lightRays: rays, normals, surfaces } = this.prepared;
    const triangle = rays.trace(ox, oy, oz, dx, dy, dz, 1e6, false);
    if (triangle < 0) return false;
    const { spot } = this;
    const distance = rays.hit[0] as number;
    const second = rays.hit[1] as number;
    const third = rays.hit[2] as number;
    const first = 1 - second - third;
    const at = triangle * 9;
    const nx = (normals[at] as number) * first + (normals[at + 3] as number) * second + (normals[at + 6] as number) * third;
    const ny = (normals[at + 1] as number) * first + (normals[at + 4] as number) * second + (normals[at + 7] as number) * third;
    const nz = (normals[at + 2] as number) * first + (normals[at + 5] as number) * second + (normals[at + 8] as number) * third;
    const scale = (rays.hit[3] as number) / (Math.sqrt(nx * nx + ny * ny + nz * nz) || 1);
    spot[3] = nx * scale;
    spot[4] = ny * scale;
    spot[5] = nz * scale;
    spot[0] = ox + dx * distance + nx * scale * tiny;
    spot[1] = oy + dy * distance + ny * scale * tiny;
    spot[2] = oz + dz * distance + nz * scale * tiny;
    this.material = surfaces[triangle] as number;
    return true;
  }

  isBlocked(dx: number, dy: number, dz: number, distance: number): boolean {
    const { spot } = this;
    return (
      this.prepared.lightRays.trace(spot[0] as number, spot[1] as number, spot[2] as number, dx, dy, dz, distance, true) >= 0
    );
  }
}
