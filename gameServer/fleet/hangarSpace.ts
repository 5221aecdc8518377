import { fleetCapacity } from '../../rules/company/fleetCapacity.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { conflict } from '../refusals.ts';
import { staffOf } from '../staff/staffMembers.ts';

export const checkHangarSpace = ({ game, reference }: EndpointContext): void => {
  if (game.aircraft.length >= fleetCapacity(game.company.office_level, staffOf(game, reference))) throw conflict('HANGAR_FULL');
};
