import { type ComponentType, memo } from 'react';
import { MainTab } from '../../home/MainTab.tsx';
import type { AppTab } from '../../state/tabsAndSubScreens.ts';
import { createLazyComponent, type LazyComponent } from '../../widgets/createLazyComponent.tsx';
import { ErrorBoundary } from '../../widgets/ErrorBoundary.tsx';

interface ScreenProps {
  readonly onNavigate: (tab: AppTab) => void;
  readonly onAirportTypeChange: (type: string) => void;
}

const lateScreens: Readonly<Record<Exclude<AppTab, 'main'>, LazyComponent<ScreenProps>>> = {
  myinfo: createLazyComponent(() => import('../../profile/MyInfoTab.tsx')),
  leaderboard: createLazyComponent(() => import('../../company/leaderboard/LeaderboardTab.tsx')),
  company: createLazyComponent(() => import('../../company/CompanyTab.tsx')),
  hangar: createLazyComponent(() => import('../../hangar/HangarTab.tsx')),
  map: createLazyComponent(() => import('../../map/MapTab.tsx')),
  market: createLazyComponent(() => import('../../market/MarketTab.tsx')),
  shop: createLazyComponent(() => import('../../market/shop/ShopTab.tsx')),
  staff: createLazyComponent(() => import('../../staff/StaffTab.tsx')),
  mission: createLazyComponent(() => import('../../mission/MissionTab.tsx')),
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
export const TabScreen = memo(({ tab, ...props }: ScreenProps & { readonly tab: AppTab }) => {
  const Shown = screens[tab];
  return (
    <ErrorBoundary name={tab} as="screen">
      <Shown {...props} />
    </ErrorBoundary>
  );
});
