import { Injectable } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

/** Passes on a place to scroll to; who comes late gets the last one. Unused by this brand: no page sends or listens. */
@Injectable({ providedIn: 'root' })
export class ScrollService {
  private readonly targets = new BehaviorSubject<unknown>(null);

  scrollTo(target: unknown): void {
    this.targets.next(target);
  }

  scrollSubscription(): Observable<unknown> {
    return this.targets.asObservable();
  }
}
