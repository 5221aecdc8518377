import { type ComponentType, memo } from 'react';
import { MainTab } from '../../home/MainTab.tsx';
import type { AppTab } from '../../state/tabs.ts';
import { Boundary } from '../../widgets/Boundary.tsx';
import { type LateComponent, loadLate } from '../../widgets/loadLate.tsx';

interface ScreenProps {
  readonly onNavigate: (tab: AppTab) => void;
  readonly onAirportTypeChange: (type: string) => void;
}

const lateScreens: Readonly<Record<Exclude<AppTab, 'main'>, LateComponent<ScreenProps>>> = {
  myinfo: loadLate(() => import('../../profile/MyInfoTab.tsx')),
  leaderboard: loadLate(() => import('../../company/leaderboard/LeaderboardTab.tsx')),
  company: loadLate(() => import('../../company/CompanyTab.tsx')),
  hangar: loadLate(() => import('../../hangar/HangarTab.tsx')),
  map: loadLate(() => import('../../map/MapTab.tsx')),
  market: loadLate(() => import('../../market/MarketTab.tsx')),
  shop: loadLate(() => import('../../market/shop/ShopTab.tsx')),
  staff: loadLate(() => import('../../staff/StaffTab.tsx')),
  mission: loadLate(() => import('../../mission/MissionTab.tsx')),
};

const screens: Readonly<Record<AppTab, ComponentType<ScreenProps>>> = { main: MainTab, ...lateScreens };

/** Loads the code of all screens except the main one ahead of time, one by one, whenever the page has nothing else to do. */
export const loadScreens = async (): Promise<void> => {
  for (const { load } of Object.values(lateScreens)) {
    await new Promise((resolve) => requestIdleCallback(resolve));
    // If this fails, the screen is loaded again when the player opens it, and shows the error then.
    await load().catch((error: unknown) => console.warn('[screens] not loaded ahead:', error));
  }
};

/**
 * Shows the screen of a tab. `memo` avoids drawing a screen again, even a hidden one, when only the parts around it have changed.
 */
export const Screen = memo(({ tab, ...props }: ScreenProps & { readonly tab: AppTab }) => {
  const Shown = screens[tab];
  return (
    <Boundary name={tab} as="screen">
      <Shown {...props} />
    </Boundary>
  );
});
