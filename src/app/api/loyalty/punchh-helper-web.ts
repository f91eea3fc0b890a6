import { Injectable } from '@angular/core';

/** The loyalty service's device plugin as a browser has it: there is no phone to describe. */
@Injectable({ providedIn: 'root' })
export class PunchhHelperWeb {
  async getDeviceId(): Promise<{ value: string }> {
    return { value: '' };
  }

  async getUserAgent(): Promise<{ value: string }> {
    return { value: '' };
  }
}
