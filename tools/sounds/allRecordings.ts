/** All music and sounds of the game, except the clicks of buttons. */
import { aircraftSounds } from './effects/aircraft.ts';
import { hangarSounds } from './effects/hangar.ts';
import { interfaceSounds } from './effects/interface.ts';
import { personnelFileSound } from './effects/personnelFile.ts';
import { rainSounds } from './effects/rain.ts';
import { staffSounds } from './effects/staff.ts';
import { musicRecordings } from './music/musicRecordings.ts';
import type { Recording } from './recordingDefinition.ts';

export const allRecordings: readonly Recording[] = [
  ...interfaceSounds,
  ...staffSounds,
  ...hangarSounds,
  ...rainSounds,
  ...aircraftSounds,
  personnelFileSound,
  ...musicRecordings,
];
