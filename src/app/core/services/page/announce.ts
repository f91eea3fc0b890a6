let region: HTMLElement | undefined;

/** Has screen readers tell a change whose own part of the page is gone, or has nothing to say. */
export function announce(text: string): void {
  if (!region) {
    region = document.createElement('p');
    region.className = 'sr-only';
    region.setAttribute('role', 'status');
    document.body.append(region);
  }
  region.textContent = '';
  setTimeout(() => (region!.textContent = text), 100); // what is there when the region comes, or is said already, isn't read
}
