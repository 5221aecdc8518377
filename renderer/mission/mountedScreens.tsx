/** Screens of the mission tab that are built in folders of their own, and what each gets. */
import { type ComponentType, type LazyExoticComponent, lazy, type ReactNode, Suspense } from 'react';
import type { CompetitiveContract } from '../../rules/records/competitive.ts';
import { t } from '../texts/texts.ts';

export interface CompetitiveListProps {
  readonly isActive: boolean;
  readonly onSelect: (contract: CompetitiveContract) => void;
  /** Drawn at the head of the board. */
  readonly boardTabs: ReactNode;
}

export interface CompetitiveDetailProps {
  readonly contract: CompetitiveContract;
  readonly isActive: boolean;
  readonly onBack: () => void;
  /** After a successful claim. */
  readonly onActivate: () => void;
}

interface MountedScreens {
  readonly competitiveList: CompetitiveListProps;
  readonly competitiveDetail: CompetitiveDetailProps;
  /** Stands where the dispatcher stands on the general board. */
  readonly competitiveBrief: { readonly contract: CompetitiveContract };
}

/** One line for each: `competitiveList: lazy(() => import('...')),` */
const built: { readonly [Name in keyof MountedScreens]?: LazyExoticComponent<ComponentType<MountedScreens[Name]>> } = {
  competitiveList: lazy(() => import('../planning/contracts/CompetitiveMissionListScreen.tsx')),
  competitiveDetail: lazy(() => import('../planning/contracts/CompetitiveMissionDetailScreen.tsx')),
  competitiveBrief: lazy(() => import('../planning/contracts/CompetitiveContractBriefPanel.tsx')),
};

const mount = <Name extends keyof MountedScreens>(name: Name, standIn: (props: MountedScreens[Name]) => ReactNode) => {
  const Built: ComponentType<MountedScreens[Name]> | undefined = built[name];
  return (props: MountedScreens[Name]) => (Built ? <Suspense fallback={null}>{<Built {...props} />}</Suspense> : standIn(props));
};

const Later = ({ head }: { readonly head?: ReactNode }) => (
  <section className="board">
    <header>{head}</header>
    <p className="no-offers hint">{t('app_place_later')}</p>
  </section>
);

export const CompetitiveList = mount('competitiveList', ({ boardTabs }) => <Later head={boardTabs} />);
export const CompetitiveDetail = mount('competitiveDetail', () => <Later />);
export const CompetitiveBrief = mount('competitiveBrief', () => null);
