/*
 * Signs guests up and in, by password or by an Apple id, and reads, changes, refreshes and ends
 * what they then hold. A sign-up or change runs from the raw body through sentFields, which keeps
 * only known fields, to check, which throws before any guest is made or altered. The ways in that
 * succeed meet in signIn, which opens a session and answers with token and profile together.
 * Guests, sessions and baskets live in the shared world, so a change here shows at once in the
 * other routes.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Fields, Profile } from '../records.ts';
import { formRefusal, plainRefusal, refusal } from '../refusal.ts';
import { bearer, body, sessionOf, signedIn, text } from '../request.ts';
import { endSessions, guestByEmail, newGuest, openSession, passwordFits } from '../rules/guests.ts';
import { STORES } from '../seed/stores.ts';
import type { Guest, Session } from '../state.ts';
import type { World } from '../world.ts';
import { passwordFaults } from './passwords.ts';

/** Sign-ups with these addresses show what a taken and an unconfirmed address look like. */
const TAKEN = 'taken@example.com';
const TO_CONFIRM = 'confirm@example.com';

const TEXTS = [
  'firstName',
  'lastName',
  'email',
  'phone',
  'zipCode',
  'birthday',
  'anniversary',
  'favouriteLocationExtrefs',
  'favouriteLocationIds',
  'favouriteStoreNumbers',
  'mfaDeliveryPreference',
  'inviteCode',
  'biometricOptDevice',
];
const SWITCHES = [
  'emailOptIn',
  'smsOptIn',
  'pushOptIn',
  'termsAndConditions',
  'marketingSms',
  'mfaOptIn',
  'biometricOptIn',
];
/** Fields that are null while the guest has not filled them in. */
const OPTIONAL = ['phone', 'birthday', 'anniversary'];

/** The profile fields of a request that were sent, each in its own type. */
function sentFields(fields: Fields): Partial<Profile> {
  // Fields that were not sent stay absent rather than undefined, so the Object.assign of an update
  // leaves their stored values alone.
  const sent: Fields = {};
  for (const key of TEXTS.filter((name) => fields[name] !== undefined)) {
    // A phone number is cut to its last ten digits: "+1 (555) 010-0199" becomes "5550100199". The
    // search for duplicates in check compares plain texts and relies on this one form.
    const value = key === 'phone' ? text(fields[key]).replace(/\D/g, '').slice(-10) : text(fields[key]);
    // An emptied optional field is stored as null, while the other texts may stay empty.
    sent[key] = OPTIONAL.includes(key) ? value || null : value;
  }
  for (const key of SWITCHES.filter((name) => fields[name] !== undefined)) {
    // Everything but true and the text "true" turns the switch off, the number 1 included.
    sent[key] = fields[key] === true || fields[key] === 'true';
  }
  const answers = fields['profileFieldAnswers'];
  // The first test is needed because typeof null is "object" too, and Object.entries would throw
  // on it.
  if (answers && typeof answers === 'object') {
    sent['profileFieldAnswers'] = Object.fromEntries(
      Object.entries(answers).map(([key, value]) => [key, String(value)]),
    );
  }
  return sent as Partial<Profile>;
}

/**
 * The pattern alone would let 2023-02-30 through. Such a day either parses to no date, where
 * toJSON gives null, or rolls over into March, where the text no longer starts with what was sent.
 * Today still counts as past, since a bare date means midnight UTC.
 */
const isPastDate = (date: string, now: number) =>
  /^\d{4}-\d\d-\d\d$/.test(date) && new Date(date).toJSON()?.startsWith(date) === true && Date.parse(date) <= now;

/** Refuses fields that belong to somebody else or make no sense. */
function check(world: World, fields: Partial<Profile>, self?: Guest, more: Record<string, string[]> = {}): void {
  // Faults are gathered per field and thrown together at the end, so a form can mark them all at
  // once. Without self, as at sign-up, every guest found counts as somebody else.
  const { email, phone, birthday, favouriteLocationExtrefs } = fields;
  const errors: Record<string, string[]> = {};
  const others = [...world.guests.values()].filter((guest) => guest !== self);
  // An absent email is skipped, but an empty one fails the pattern. An address is free when
  // guestByEmail finds nobody or the very guest who is changing the profile.
  if (email !== undefined && !/^\S+@\S+\.\S+$/.test(email)) errors['email'] = ['is invalid'];
  else if (email && (email.toLowerCase() === TAKEN || ![undefined, self].includes(guestByEmail(world, email)))) {
    errors['email'] = ['has already been taken'];
  }
  if (phone && others.some(({ profile }) => profile.phone === phone)) errors['phone'] = ['has already been taken'];
  if (birthday && !isPastDate(birthday, world.now)) errors['birthday'] = ['is invalid'];
  // An empty or absent list leaves no references, and every() holds for an empty list, so clearing
  // the favourites passes.
  const references = (favouriteLocationExtrefs ?? '').split(',').filter(Boolean);
  if (!references.every((reference) => STORES.some(({ extref }) => extref === reference.trim()))) {
    errors['base'] = ['Unknown location.'];
  }
  Object.assign(errors, more);
  if (Object.keys(errors).length) throw formRefusal(errors);
}

export function profileRoutes(api: FastifyInstance, world: World): void {
  // Copies three fields only, so that the guest id kept in a session stays out of the answer.
  const token = ({ token, refreshToken, expiresAt }: Session) => ({ token, refreshToken, expiresAt });
  const user = ({ profile }: Guest, session: Session) => ({
    authToken: token(session),
    profiles: { olo: { userId: profile.userId }, punchh: profile },
  });
  /** Opens a session and hands the bag of the signed-out guest over to it. */
  const signIn = (guest: Guest, request: FastifyRequest) => {
    const basket = world.baskets.get(text(body(request)['basketId']));
    // A basket that is being paid for or is already placed keeps its owner.
    if (basket?.state === 'open') basket.owner = guest.profile.userId;
    return user(guest, openSession(world, guest.profile.userId));
  };

  api.post('/api/profiles/login', (request) => {
    const { email, password } = body(request);
    const guest = guestByEmail(world, text(email));
    // An unknown address and a wrong password get the same message, so the answer does not tell
    // which of the two failed.
    if (!guest || typeof password !== 'string' || !passwordFits(password, guest.password)) {
      throw plainRefusal('Invalid email or password.');
    }
    return signIn(guest, request);
  });

  api.post('/api/profiles', (request) => {
    const fields = body(request);
    const profile = sentFields(fields);
    const password = typeof fields['password'] === 'string' ? fields['password'] : '';
    const faults = passwordFaults(password);
    // The empty email stands in when none was sent and makes check refuse it; a sent one overrides
    // it. Password faults join the other errors in the same refusal.
    check(world, { email: '', ...profile }, undefined, faults.length ? { password: faults } : {});
    // Nobody can sign in before the address is confirmed, so there is no guest yet.
    if (profile.email === TO_CONFIRM) return { userId: `guest-${world.nextId()}`, deliveryMedium: 'EMAIL' };
    return signIn(newGuest(world, profile, password), request);
  });

  api.post('/api/profiles/sso', (request) => {
    const fields = body(request);
    const appleId = text(fields['providerUserId']);
    if (!appleId || fields['providerToken'] === 'refused') throw plainRefusal('The sign-in was not accepted.');
    const known = [...world.guests.values()].find((guest) => guest.appleId === appleId);
    if (known) return signIn(known, request);
    // Apple names the guest on the first sign-in only, and the app sends what is missing as empty texts.
    const profile = sentFields(
      Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== '' && value !== null)),
    );
    // Unlike the password sign-up, this passes no empty email, so a guest whose address Apple did
    // not give still gets in.
    check(world, profile);
    const guest = newGuest(world, profile, null);
    guest.appleId = appleId;
    return signIn(guest, request);
  });

  // Arguments are evaluated from left to right, so signedIn has its say before the session is
  // taken for granted with "!".
  api.get('/api/profiles', (request) => user(signedIn(world, request), sessionOf(world, request)!));
  api.put('/api/profiles', (request) => {
    const guest = signedIn(world, request);
    const fields = sentFields(body(request));
    check(world, fields, guest);
    // Runs only after check has passed. The profile is changed in place, and a null from
    // sentFields clears the field.
    Object.assign(guest.profile, fields);
    return user(guest, sessionOf(world, request)!);
  });

  api.post('/api/profiles/refresh', (request) => {
    const refreshToken = bearer(request);
    // Here the bearer is the refresh token, not the token that the other routes go by.
    const session = [...world.sessions.values()].find((entry) => entry.refreshToken === refreshToken);
    if (!session) throw refusal(101);
    return token(openSession(world, session.guest, refreshToken));
  });
  api.delete('/api/profiles/logout', (request) => {
    signedIn(world, request);
    // Read before the sessions end, as it is what picks them: each session with the same refresh
    // token goes.
    const { refreshToken } = sessionOf(world, request)!;
    endSessions(world, (session) => session.refreshToken === refreshToken);
    return {};
  });
}
