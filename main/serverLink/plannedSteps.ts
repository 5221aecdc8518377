/** What stands beside the requests of the journal: the steps that the player wants after them. */
import { onlyLastCounts, type PlannedStep } from '../../rules/records/server/nextSteps.ts';
import type { OpenStep, RequestJournalEntry } from '../../rules/records/server/result.ts';

type Entries = readonly RequestJournalEntry[];

const followedBy = (entry: RequestJournalEntry, next: PlannedStep): RequestJournalEntry => {
  const { next: _, ...rest } = entry;
  return next ? { ...rest, next } : rest;
};

export const stepOf = ({ requestId, endpoint, next }: RequestJournalEntry): OpenStep | null =>
  next ? { requestId, endpoint, next } : null;

/** An answered request goes with its step; one without an answer is only asked for. */
export const withoutSteps = (entries: Entries, accountId: string | null, isOver: (step: OpenStep) => boolean): Entries =>
  entries.flatMap((entry) => {
    const step = entry.accountId === accountId ? stepOf(entry) : null;
    if (!step || !isOver(step)) return entry;
    return entry.isAnswered ? [] : followedBy(entry, null);
  });

export const planStep = (entries: Entries, planned: RequestJournalEntry, next: PlannedStep): Entries => {
  if (next === undefined) return entries;
  const isEarlier = (step: OpenStep): boolean => step.next.kind === next?.kind && step.requestId !== planned.requestId;
  const others = next && onlyLastCounts[next.kind] ? withoutSteps(entries, planned.accountId, isEarlier) : entries;
  return others.map((entry) => (entry.requestId === planned.requestId ? followedBy(entry, next) : entry));
};
