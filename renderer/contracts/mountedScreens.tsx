/** The screens of the global contracts, loaded when they are first opened, and what each gets. */
import type { ReactNode } from 'react';
import type { CompetitiveContract } from '../../rules/records/competitive.ts';
import { loadLate } from '../widgets/loadLate.tsx';

export interface CompetitiveListProps {
  readonly isActive: boolean;
  readonly onSelect: (contractId: string) => void;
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

export const CompetitiveList = loadLate<CompetitiveListProps>(() => import('./CompetitiveMissionListScreen.tsx'));
export const CompetitiveDetail = loadLate<CompetitiveDetailProps>(() => import('./CompetitiveMissionDetailScreen.tsx'));
/** Stands where the dispatcher stands on the general board. */
export const CompetitiveBrief = loadLate<{ readonly contract: CompetitiveContract }>(
  () => import('./CompetitiveContractBriefPanel.tsx'),
);
