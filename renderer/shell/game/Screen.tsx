import { type ComponentType, lazy, memo, Suspense, useState } from 'react';
import { MainTab } from '../../hub/home/MainTab.tsx';
import { Boundary } from '../Boundary.tsx';
import type { AppTab } from './tabs.ts';

interface ScreenProps {
  readonly onNavigate: (tab: AppTab) => void;
  readonly onAirportTypeChange: (type: string) => void;
}

const sources: Readonly<Record<AppTab, () => Promise<{ readonly default: ComponentType<ScreenProps> }>>> = {
  main: () => Promise.resolve({ default: MainTab }),
  myinfo: () => import('../../hub/profile/MyInfoTab.tsx'),
  leaderboard: () => import('../../company/leaderboard/LeaderboardTab.tsx'),
  company: () => import('../../company/CompanyTab.tsx'),
  hangar: () => import('../../hangar/HangarTab.tsx'),
  map: () => import('../../map/MapTab.tsx'),
  market: () => import('../../market/MarketTab.tsx'),
  shop: () => import('../../market/shop/ShopTab.tsx'),
  staff: () => import('../../employees/StaffTab.tsx'),
  mission: () => import('../../mission/MissionTab.tsx'),
};

/** These show at once. Any other one would first leave the screen empty for a third of a second, however fast it comes. */
const loaded: Partial<Record<AppTab, ComponentType<ScreenProps>>> = { main: MainTab };

const load = async (tab: AppTab) => {
  const source = await sources[tab]();
  loaded[tab] = source.default;
  return source;
};

/** One by one, whenever the home screen has nothing to do. */
export const loadScreens = async (): Promise<void> => {
  for (const tab of Object.keys(sources) as AppTab[]) {
    await new Promise((resolve) => requestIdleCallback(resolve));
    // Asked again when the screen is opened, which then tells what is wrong.
    await load(tab).catch((error: unknown) => console.warn('[screens] not loaded ahead:', error));
  }
};

type TabProps = ScreenProps & { readonly tab: AppTab };

/** Below its boundary: what could not be loaded stays so, and another try needs a new one. */
const Loaded = ({ tab, ...props }: TabProps) => {
  const [Built] = useState(() => loaded[tab] ?? lazy(() => load(tab)));
  return <Built {...props} />;
};

/** Whatever changes around it, its screen is drawn for its own news alone: the missions' stands behind all others. */
export const Screen = memo((props: TabProps) => (
  <Boundary name={props.tab} as="screen">
    <Suspense fallback={null}>
      <Loaded {...props} />
    </Suspense>
  </Boundary>
));
