/**
 * Remembers which element has the focus. The returned function gives the focus back if nothing has it by then: to the same
 * element, or if that is gone or locked, to its row in a list, or to the row that has taken the place of a deleted one.
 */
export const rememberRow = (): (() => void) => {
  const before = document.activeElement;
  const row = before?.closest('li');
  const rows = [...(row?.parentElement?.querySelectorAll<HTMLElement>(':scope > li') ?? [])];
  const at = row ? rows.indexOf(row) : 0;
  return () => {
    const near = [...rows.slice(at), ...rows.slice(0, at).reverse()].find(({ isConnected }) => isConnected);
    for (const place of [before, near]) {
      if (document.activeElement !== document.body || !(place instanceof HTMLElement)) continue;
      if (place === near) place.tabIndex = -1;
      place.focus({ preventScroll: true });
    }
  };
};
