/** Keeps the step that is to follow a request, such as taking a seat after a journey, in the request's journal entry. */

import type { OpenStepAfterAnswer, RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import { type PlannedStep, replacesEarlierSteps } from '../../rules/records/server/stepsAfterAnswer.ts';

type Entries = readonly RequestJournalEntry[];

const followedBy = (entry: RequestJournalEntry, next: PlannedStep): RequestJournalEntry => {
  const { next: _, ...rest } = entry;
  return next ? { ...rest, next } : rest;
};

export const readStepAfterRequest = ({ requestId, endpoint, next }: RequestJournalEntry): OpenStepAfterAnswer | null =>
  next ? { requestId, endpoint, next } : null;

/** Removes the steps for which `isOver` returns true, and also their requests if these have been answered. */
export const removeFinishedSteps = (
  entries: Entries,
  accountId: string | null,
  isOver: (step: OpenStepAfterAnswer) => boolean,
): Entries =>
  entries.flatMap((entry) => {
    const step = entry.accountId === accountId ? readStepAfterRequest(entry) : null;
    if (!step || !isOver(step)) return entry;
    return entry.isAnswered ? [] : followedBy(entry, null);
  });

export const planStepAfterRequest = (entries: Entries, planned: RequestJournalEntry, next: PlannedStep): Entries => {
  if (next === undefined) return entries;
  const isEarlier = (step: OpenStepAfterAnswer): boolean => step.next.kind === next?.kind && step.requestId !== planned.requestId;
  const others = next && replacesEarlierSteps[next.kind] ? removeFinishedSteps(entries, planned.accountId, isEarlier) : entries;
  return others.map((entry) => (entry.requestId === planned.requestId ? followedBy(entry, next) : entry));
};
