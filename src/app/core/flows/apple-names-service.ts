import { Injectable, inject } from '@angular/core';
import type { User } from '../models/guests/user';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { deviceStorage } from '../util/browser-storage';
import { LoggerService } from '../util/logger-service';
import { valueAt } from '../util/outside-data';

const STORAGE_KEY = 'appleUser';

interface AppleNames {
  /** Whose names they are. */
  userguid: string;
  firstName?: string;
  firstname?: string;
  lastName?: string;
  lastname?: string;
}

/**
 * Apple tells a guest's name only at the very first sign-in, and the account may lose it later. This device keeps it
 * until the guest signs out, and gives it back to the same account.
 */
@Injectable({ providedIn: 'root' })
export class AppleNamesService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly loggerService = inject(LoggerService).for('AppleNamesService');

  /** To be called once a sign-in with Apple has put the guest into the state. */
  keepNames(): void {
    const { userguid, firstName, firstname, lastName, lastname } = this.appStateSelectors.snapshot.authentication ?? {};
    if (!userguid) return;
    const names: AppleNames = { userguid, firstName, firstname, lastName, lastname };
    deviceStorage.setJson(STORAGE_KEY, names);
  }

  /** Fills the signed-in guest's blank names. Never fails. */
  async checkNameForBlank(): Promise<void> {
    try {
      const user = this.appStateSelectors.snapshot.authentication;
      const names = deviceStorage.getJson<AppleNames>(STORAGE_KEY);
      if (!user || !names?.userguid || names.userguid !== user.userguid) return;
      const changed = withNames(user, names);
      if (changed) await this.appStateActions.updateUser(changed);
    } catch (failure) {
      this.loggerService.error('names not restored', failure);
    }
  }
}

/** The guest with the kept names in every place that holds one; null when no name is blank, or none is kept for it. */
function withNames(user: User, kept: AppleNames): User | null {
  const { idpProfile, loyaltyProfile } = user;
  const profiles = [user, idpProfile, idpProfile?.loyaltyProfile, loyaltyProfile];
  const isBlank = (...keys: string[]) => {
    const places = profiles.flatMap((profile) => keys.map((key) => valueAt(profile, key)));
    return places.some((name) => typeof name === 'string' && !name.trim()) || !places.some(Boolean);
  };
  const firstIsBlank = isBlank('firstName', 'firstname', 'first_name');
  const lastIsBlank = isBlank('lastName', 'lastname', 'last_name');
  const helps = (firstIsBlank && kept.firstName) || (lastIsBlank && kept.lastName);
  if (!helps) return null;

  const { firstName, firstname, lastName, lastname } = kept;
  const names = { firstName, firstname, lastName, lastname };
  return copyWith(user, {
    ...names,
    loyaltyProfile: copyWith(loyaltyProfile, { first_name: firstname, last_name: lastname }),
    idpProfile: copyWith(idpProfile, {
      ...names,
      loyaltyProfile: copyWith(idpProfile?.loyaltyProfile, { first_name: firstName, last_name: lastName }),
    }),
  });
}

/** Records in the state are replaced, not edited. Names that aren't known take nobody's place. */
function copyWith<T extends object | null | undefined>(record: T, fields: Record<string, unknown>): T {
  if (!record) return record;
  const known = Object.fromEntries(Object.entries(fields).filter(([, value]) => value));
  return Object.assign(Object.create(Object.getPrototypeOf(record)), record, known);
}
