import { Injectable } from '@angular/core';

/** The browser's address bar, for the few who leave the app and must find their way back. */
@Injectable({ providedIn: 'root' })
export class PageAddress {
  /** An address as the challenge pages take it back: Base64, read from their query. */
  encoded(address = location.href): string {
    return btoa(address).replaceAll('+', '%2B'); // a plus sign in a query means a blank
  }

  /** Leaves the app; it starts again when the browser comes back. */
  leaveFor(address: string): void {
    location.assign(address);
  }
}
