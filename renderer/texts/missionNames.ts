import type { MissionType } from '../../rules/records/mission.ts';
import type { TextKey } from './texts.ts';

export const MISSION_LABELS: Readonly<Record<MissionType, TextKey>> = {
  PAX: 'map_live_pax',
  Cargo: 'map_live_cargo',
  VIP: 'map_live_vip',
  MEDEVAC: 'map_live_medevac',
  Charter: 'map_live_charter',
  Training: 'map_live_training',
  Survey: 'map_live_survey',
  Ferry: 'map_live_ferry',
  Smuggling: 'map_live_smuggling',
};
