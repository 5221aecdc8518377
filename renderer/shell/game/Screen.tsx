import { type ComponentType, lazy, memo, Suspense } from 'react';
import { MainTab } from '../../hub/home/MainTab.tsx';
import { Boundary } from '../Boundary.tsx';
import type { AppTab } from './tabs.ts';

interface ScreenProps {
  readonly onNavigate: (tab: AppTab) => void;
  readonly onAirportTypeChange: (type: string) => void;
}

/** All but the first are loaded when they are first opened. */
const screens: Readonly<Record<AppTab, ComponentType<ScreenProps>>> = {
  main: MainTab,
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
export const Screen = memo(({ tab, ...props }: ScreenProps & { readonly tab: AppTab }) => {
  const Built = screens[tab];
  return (
    <Boundary name={tab} as="screen">
      <Suspense fallback={null}>
        <Built {...props} />
      </Suspense>
    </Boundary>
  );
});
