import { type ComponentType, type LazyExoticComponent, lazy, memo, Suspense } from 'react';
import type { AppTab } from './tabs.ts';

type ScreenTab = Exclude<AppTab, 'main'>;

/** Each is loaded when it is first opened. */
const screens: Readonly<Record<ScreenTab, LazyExoticComponent<ComponentType>>> = {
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

/** Whatever changes around it, its screen is drawn for its own news alone: the missions' stands behind all others. */
export const Screen = memo(({ tab }: { readonly tab: ScreenTab }) => {
  const Built = screens[tab];
  return (
    <Suspense fallback={null}>
      <Built />
    </Suspense>
  );
});
