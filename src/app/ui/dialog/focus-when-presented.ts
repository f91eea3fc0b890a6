/**
 * Begins a dialog at its title. Earlier, the dialog is still hidden and can't take the focus. A guest who types in it while
 * it comes up goes on in their field; a focused button says nothing, since the kit's focus trap may have picked it.
 */
export function focusWhenPresented(content: HTMLElement, title: () => HTMLElement | undefined): void {
  const dialog = content.closest('ion-modal');
  const begin = () => dialog!.querySelector(':is(input, select, textarea):focus') ?? title()?.focus();
  dialog?.addEventListener('ionModalDidPresent', begin, { once: true });
}
