import type { ContractAircraftClass } from '../../rules/records/mission.ts';
import { TintedBadge } from '../offers/badges.tsx';

const colors: Readonly<Record<ContractAircraftClass, string>> = {
  TURBOPROP: '#27ae60',
  MULTI_PISTON: '#4a90d9',
  JET: '#9b59b6',
  AIRLINER: '#c47a00',
};

export const RequiredAircraftClassBadge = ({ requiredClass }: { readonly requiredClass: ContractAircraftClass }) => (
  <TintedBadge color={colors[requiredClass]}>{requiredClass}</TintedBadge>
);
