import { HttpErrorResponse } from '@angular/common/http';

/** Code that is loaded when it is needed. Without connection it fails like a request, which ends nobody's session. */
export async function fetched<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load();
  } catch (error) {
    throw new HttpErrorResponse({ error, status: 0 });
  }
}
