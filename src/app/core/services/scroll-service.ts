import { Injectable } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

/** Passes on where a page shall scroll to; who comes late gets the last place. */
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
