/**
 * Waits for the script of a dialog. Null when the guest has pressed Back meanwhile: the dialog would open over the next page.
 * It stands apart from `DialogOpener`, which watches from there on, since that may come with the same script.
 */
export async function dialogScript<T>(loading: Promise<T>): Promise<T | null> {
  let hasLeft = false;
  const leave = () => (hasLeft = true);
  window.addEventListener('popstate', leave);
  const script = await loading.finally(() => window.removeEventListener('popstate', leave));
  return hasLeft ? null : script;
}
