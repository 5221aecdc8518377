/**
 * Remembers which element has the focus. The returned function gives the focus back, unless another element has it by then. If
 * the remembered element is gone or locked, its row in the list gets the focus. If the row is gone, too, a neighbouring row gets
 * it.
 */
export const rememberFocus = (): (() => void) => {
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
