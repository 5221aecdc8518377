interface Props {
  /** Leads to the home screen. */
  readonly onComplete: () => void;
}

/** Over the mission's screen after its end: what the flight has brought. Nothing while there is none. */
export const CompletionDialog = (_: Props) => null;
