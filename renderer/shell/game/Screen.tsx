import { type ComponentType, type LazyExoticComponent, lazy, Suspense } from 'react';
import { Place, type PlaceTab } from './Place.tsx';

/** Each is loaded when it is first opened. A tab without one shows its place. */
const screens: Partial<Record<PlaceTab, LazyExoticComponent<ComponentType>>> = {
  myinfo: lazy(() => import('../../hub/profile/MyInfoTab.tsx')),
  leaderboard: lazy(() => import('../../company/leaderboard/LeaderboardTab.tsx')),
  company: lazy(() => import('../../company/CompanyTab.tsx')),
  hangar: lazy(() => import('../../hangar/HangarTab.tsx')),
  map: lazy(() => import('../../map/MapTab.tsx')),
  market: lazy(() => import('../../market/MarketTab.tsx')),
  shop: lazy(() => import('../../market/shop/ShopTab.tsx')),
  staff: lazy(() => import('../../employees/StaffTab.tsx')),
  mission: lazy(() => import('../../mission/MissionTab.tsx')),
};

export const Screen = ({ tab }: { readonly tab: PlaceTab }) => {
  const Built = screens[tab];
  if (!Built) return <Place tab={tab} />;
  return (
    <Suspense fallback={null}>
      <Built />
    </Suspense>
  );
};
