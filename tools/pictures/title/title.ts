/** What a player sees first: the name of the game. */
import { type Drawing, vectorDrawing } from '../drawing.ts';
import { palette } from '../palette.ts';

const logo = () => `<svg xmlns="http://www.w3.org/2000/svg" width="1672" height="759" viewBox="0 0 1672 759">
  <text x="836" y="440" font-family="Pretendard" font-weight="800" font-size="300" text-anchor="middle" fill="${palette.cream}">Wingloom</text>
</svg>`;

export const titleDrawings: readonly Drawing[] = [vectorDrawing('images/bgimage/main/name.png', logo)];
