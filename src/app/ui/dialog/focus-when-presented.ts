/** Begins a dialog at its title. Earlier, the dialog is still hidden and can't take the focus. */
export function focusWhenPresented(content: HTMLElement, title: () => HTMLElement | undefined): void {
  content.closest('ion-modal')?.addEventListener('ionModalDidPresent', () => title()?.focus(), { once: true });
}
