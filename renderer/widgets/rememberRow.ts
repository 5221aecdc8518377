/**
 * Where the button that has opened something is gone when that closes, the keyboard goes on from its row, or from the one
 * that has taken the row's place. Gives the function that leads there.
 */
export const rememberRow = (): (() => void) => {
  const row = document.activeElement?.closest('li');
  const rows = [...(row?.parentElement?.querySelectorAll<HTMLElement>(':scope > li') ?? [])];
  const at = row ? rows.indexOf(row) : 0;
  return () => {
    const near = [...rows.slice(at), ...rows.slice(0, at).reverse()].find(({ isConnected }) => isConnected);
    if (!near || document.activeElement !== document.body) return;
    near.tabIndex = -1;
    near.focus({ preventScroll: true });
  };
};
