/*
 * Creates guests, checks their passwords and keeps their sessions. newGuest and openSession put
 * what they build into the maps of the world, guests under their user id and sessions under their
 * token. A session holds its guest as a string, not as an object. Passwords are kept as one text
 * of salt and key, which passwordHash writes and passwordFits takes apart again.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import type { Profile } from '../records.ts';
import type { Guest, Session } from '../state.ts';
import type { World } from '../world.ts';
import { digits, letters } from './codes.ts';

// Cheap on purpose: these are demo guests, and the tests sign in often.
const hash = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 1024 });

export function passwordHash(password: string): string {
  // A fresh salt for each call gives two guests with the same password different texts. Hex
  // contains no space, so the space can part salt from key.
  const salt = randomBytes(8).toString('hex');
  return `${salt} ${hash(password, salt).toString('hex')}`;
}

export function passwordFits(password: string, stored: string | null): boolean {
  // A guest without a password has null here, which leaves key undefined and makes the answer
  // false before any hash is worked out.
  const [salt, key] = (stored ?? '').split(' ');
  // Both sides are 32 bytes long; timingSafeEqual throws on unequal lengths.
  return Boolean(key) && timingSafeEqual(hash(password, salt), Buffer.from(key, 'hex'));
}

export function newGuest(world: World, profile: Partial<Profile>, password: string | null): Guest {
  const userId = `guest-${world.nextId()}`;
  // One code serves as referralCode, invite_code and the end of referralPath, so the three agree
  // unless the given profile overrides them.
  const code = letters(6).toUpperCase();
  const guest: Guest = {
    profile: {
      userId,
      loyaltyId: digits(10),
      firstName: '',
      lastName: '',
      email: `${userId}@private.example.com`,
      phone: null,
      zipCode: '',
      birthday: null,
      anniversary: null,
      emailOptIn: false,
      smsOptIn: false,
      pushOptIn: false,
      termsAndConditions: true,
      favouriteLocationExtrefs: '',
      favouriteLocationIds: '',
      favouriteStoreNumbers: '',
      profileFieldAnswers: {},
      qrCode: `TRV${digits(12)}`,
      referralCode: code,
      referralPath: `/account/signup?invite=${code}`,
      invite_code: code,
      userRelations: [],
      ...profile,
    },
    password: password === null ? null : passwordHash(password),
    appleId: null,
    points: 0,
    lifetimePoints: 0,
    banked: 0,
    rewards: [],
    offers: [],
    redemptions: [],
    history: [],
    messages: [],
    scanCards: [],
    accounts: [],
    addresses: [],
    favouriteStore: null,
    favourites: [],
  };
  world.guests.set(userId, guest);
  return guest;
}

export const guestByEmail = (world: World, email: string): Guest | undefined =>
  [...world.guests.values()].find(({ profile }) => profile.email.toLowerCase() === email.toLowerCase());

export function openSession(world: World, guest: string, refreshToken = `rfr${letters(32)}`): Session {
  // expiresAt is in milliseconds: 3600 tokenSeconds put it 3,600,000 past world.now. A caller that
  // passes a refresh token keeps it, while the token itself is new.
  const session = {
    token: `sbx${letters(32)}`,
    refreshToken,
    expiresAt: world.now + world.settings.tokenSeconds * 1000,
    guest,
  };
  world.sessions.set(session.token, session);
  return session;
}

export function endSessions(world: World, ends: (session: Session) => boolean): void {
  // Deleting the current entry while walking a Map is allowed and skips none of the others.
  for (const session of world.sessions.values()) if (ends(session)) world.sessions.delete(session.token);
}
