/** The screens of the global contracts, loaded when they are first opened, and what each gets. */
import { type ComponentType, lazy, type ReactNode, Suspense } from 'react';
import type { CompetitiveContract } from '../../rules/records/competitive.ts';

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

const loadLate = <Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) => {
  const Loaded: ComponentType<Props> = lazy(load);
  return (props: Props) => (
    <Suspense fallback={null}>
      <Loaded {...props} />
    </Suspense>
  );
};

export const CompetitiveList = loadLate<CompetitiveListProps>(
  () => import('../planning/contracts/CompetitiveMissionListScreen.tsx'),
);
export const CompetitiveDetail = loadLate<CompetitiveDetailProps>(
  () => import('../planning/contracts/CompetitiveMissionDetailScreen.tsx'),
);
/** Stands where the dispatcher stands on the general board. */
export const CompetitiveBrief = loadLate<{ readonly contract: CompetitiveContract }>(
  () => import('../planning/contracts/CompetitiveContractBriefPanel.tsx'),
);
