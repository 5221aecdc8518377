import { type ComponentType, lazy, memo, Suspense } from 'react';
import { MainTab } from '../../hub/home/MainTab.tsx';
import { Boundary } from '../Boundary.tsx';
import type { AppTab } from './tabs.ts';

interface ScreenProps {
  readonly onNavigate: (tab: AppTab) => void;
  readonly onAirportTypeChange: (type: string) => void;
}

const loaders = {
  myinfo: () => import('../../hub/profile/MyInfoTab.tsx'),
  leaderboard: () => import('../../company/leaderboard/LeaderboardTab.tsx'),
  company: () => import('../../company/CompanyTab.tsx'),
  hangar: () => import('../../hangar/HangarTab.tsx'),
  map: () => import('../../map/MapTab.tsx'),
  market: () => import('../../market/MarketTab.tsx'),
  shop: () => import('../../market/shop/ShopTab.tsx'),
  staff: () => import('../../employees/StaffTab.tsx'),
  mission: () => import('../../mission/MissionTab.tsx'),
} satisfies Partial<Record<AppTab, () => Promise<unknown>>>;

const screens: Readonly<Record<AppTab, ComponentType<ScreenProps>>> = {
  main: MainTab,
  myinfo: lazy(loaders.myinfo),
  leaderboard: lazy(loaders.leaderboard),
  company: lazy(loaders.company),
  hangar: lazy(loaders.hangar),
  map: lazy(loaders.map),
  market: lazy(loaders.market),
  shop: lazy(loaders.shop),
  staff: lazy(loaders.staff),
  mission: lazy(loaders.mission),
};

/** One by one, whenever the first has nothing to do: none keeps the player waiting then. */
export const loadScreens = async (): Promise<void> => {
  for (const load of Object.values(loaders)) {
    await new Promise((resolve) => requestIdleCallback(resolve));
    // Asked again when the screen is opened, which then tells what is wrong.
    await load().catch((error: unknown) => console.warn('[screens] not loaded ahead:', error));
  }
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
