import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Fields, Profile } from '../records.ts';
import { formRefusal, plainRefusal, refusal } from '../refusal.ts';
import { bearer, body, origin, sessionOf, signedIn, text } from '../request.ts';
import { letters } from '../rules/codes.ts';
import { newGuest, passwordFits, passwordHash } from '../seed/guests.ts';
import { STORES } from '../seed/stores.ts';
import type { Guest, Session } from '../state.ts';
import type { World } from '../world.ts';

/** Sign-ups with these addresses show what a taken and an unconfirmed address look like. */
const TAKEN = 'taken@example.com';
const TO_CONFIRM = 'confirm@example.com';

const PASSWORD_RULES: [RegExp, string][] = [
  [/^.{8,25}$/, 'must have 8 to 25 characters'],
  [/[A-Z]/, 'must have an upper-case letter'],
  [/[a-z]/, 'must have a lower-case letter'],
  [/\d/, 'must have a digit'],
  [/[#?!@$%^&*-]/, 'must have one of #?!@$%^&*-'],
];
const passwordFaults = (password: string) =>
  PASSWORD_RULES.filter(([rule]) => !rule.test(password)).map(([, fault]) => fault);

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
  const sent: Fields = {};
  for (const key of TEXTS.filter((name) => fields[name] !== undefined)) {
    const value = key === 'phone' ? text(fields[key]).replace(/\D/g, '').slice(-10) : text(fields[key]);
    sent[key] = OPTIONAL.includes(key) ? value || null : value;
  }
  for (const key of SWITCHES.filter((name) => fields[name] !== undefined)) {
    sent[key] = fields[key] === true || fields[key] === 'true';
  }
  const answers = fields['profileFieldAnswers'];
  if (answers && typeof answers === 'object') {
    sent['profileFieldAnswers'] = Object.fromEntries(
      Object.entries(answers).map(([key, value]) => [key, String(value)]),
    );
  }
  return sent as Partial<Profile>;
}

const isPastDate = (date: string, now: number) =>
  /^\d{4}-\d\d-\d\d$/.test(date) && new Date(date).toJSON()?.startsWith(date) === true && Date.parse(date) <= now;

export function profileRoutes(api: FastifyInstance, world: World): void {
  const find = (matches: (guest: Guest) => boolean) => [...world.guests.values()].find(matches);
  const byEmail = (email: string) => find(({ profile }) => profile.email.toLowerCase() === email.toLowerCase());

  const token = ({ token, refreshToken, expiresAt }: Session) => ({ token, refreshToken, expiresAt });
  const user = ({ profile }: Guest, session: Session) => ({
    authToken: token(session),
    profiles: { olo: { userId: profile.userId }, punchh: profile },
  });
  const open = (guest: string, refreshToken = `rfr${letters(32)}`): Session => {
    const session = {
      token: `sbx${letters(32)}`,
      refreshToken,
      expiresAt: world.now + world.settings.tokenSeconds * 1000,
      guest,
    };
    world.sessions.set(session.token, session);
    return session;
  };
  const end = (ends: (session: Session) => boolean) => {
    for (const session of world.sessions.values()) if (ends(session)) world.sessions.delete(session.token);
  };
  /** Opens a session and hands the bag of the signed-out guest over to it. */
  const signIn = (guest: Guest, request: FastifyRequest) => {
    const basket = world.baskets.get(text(body(request)['basketId']));
    if (basket?.state === 'open') basket.owner = guest.profile.userId;
    return user(guest, open(guest.profile.userId));
  };

  /** Refuses fields that belong to somebody else or make no sense. */
  const check = (fields: Partial<Profile>, self?: Guest, more: Record<string, string[]> = {}) => {
    const { email, phone, birthday, favouriteLocationExtrefs } = fields;
    const errors: Record<string, string[]> = {};
    const other = (matches: (profile: Profile) => boolean) => find((guest) => guest !== self && matches(guest.profile));
    if (email !== undefined && !/^\S+@\S+\.\S+$/.test(email)) errors['email'] = ['is invalid'];
    else if (email && (email.toLowerCase() === TAKEN || ![undefined, self].includes(byEmail(email)))) {
      errors['email'] = ['has already been taken'];
    }
    if (phone && other((profile) => profile.phone === phone)) errors['phone'] = ['has already been taken'];
    if (birthday && !isPastDate(birthday, world.now)) errors['birthday'] = ['is invalid'];
    const references = (favouriteLocationExtrefs ?? '').split(',').filter(Boolean);
    if (!references.every((reference) => STORES.some(({ extref }) => extref === reference.trim()))) {
      errors['base'] = ['Unknown location.'];
    }
    Object.assign(errors, more);
    if (Object.keys(errors).length) throw formRefusal(errors);
  };

  api.post('/api/profiles/login', (request) => {
    const { email, password } = body(request);
    const guest = byEmail(text(email));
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
    check({ email: '', ...profile }, undefined, faults.length ? { password: faults } : {});
    const guest = newGuest(world, profile, password);
    if (profile.email === TO_CONFIRM) return { userId: guest.profile.userId, deliveryMedium: 'EMAIL' };
    return signIn(guest, request);
  });

  api.post('/api/profiles/sso', (request) => {
    const fields = body(request);
    const appleId = text(fields['providerUserId']);
    if (!appleId || fields['providerToken'] === 'refused') throw plainRefusal('The sign-in was not accepted.');
    const known = find((guest) => guest.appleId === appleId);
    if (known) return signIn(known, request);
    // Apple names the guest on the first sign-in only, and the app sends what is missing as empty texts.
    const profile = sentFields(
      Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== '' && value !== null)),
    );
    check(profile);
    const guest = newGuest(world, profile, null);
    guest.appleId = appleId;
    return signIn(guest, request);
  });

  api.get('/api/profiles', (request) => user(signedIn(world, request), sessionOf(world, request)!));
  api.put('/api/profiles', (request) => {
    const guest = signedIn(world, request);
    const fields = sentFields(body(request));
    check(fields, guest);
    Object.assign(guest.profile, fields);
    return user(guest, sessionOf(world, request)!);
  });

  api.post('/api/profiles/refresh', (request) => {
    const refreshToken = bearer(request);
    const session = [...world.sessions.values()].find((entry) => entry.refreshToken === refreshToken);
    if (!session) throw refusal(101);
    return token(open(session.guest, refreshToken));
  });
  api.delete('/api/profiles/logout', (request) => {
    signedIn(world, request);
    const { refreshToken } = sessionOf(world, request)!;
    end((session) => session.refreshToken === refreshToken);
    return {};
  });

  api.post('/api/profiles/changepassword', (request) => {
    const guest = signedIn(world, request);
    const current = String(body(request)['currentPassword'] ?? '');
    const wanted = String(body(request)['newPassword'] ?? '');
    if (!passwordFits(current, guest.password)) throw formRefusal({ current_password: ['is invalid'] });
    if (wanted === current) throw formRefusal({ user: { password: ['cannot be same as current password'] } });
    const faults = passwordFaults(wanted);
    if (faults.length) throw formRefusal({ password: faults });
    guest.password = passwordHash(wanted);
    return { success: true };
  });

  api.post('/api/profiles/resetpassword', (request) => {
    const guest = byEmail(text(body(request)['email']));
    if (!guest) throw plainRefusal('We could not find an account with that email.');
    const verification = letters(24);
    world.resetTokens.set(verification, guest.profile.userId);
    const link = `${origin(request)}/account/forgot-password?verification_token=${verification}`;
    world.mail(guest.profile.email, 'Choose a new password', link);
    return { success: true };
  });
  api.post('/api/profiles/confirmresetpassword', (request) => {
    const { verificationToken, newPassword } = body(request);
    const guest = world.guests.get(world.resetTokens.get(text(verificationToken)) ?? '');
    if (!guest) throw plainRefusal('This link has expired.');
    const faults = passwordFaults(String(newPassword ?? ''));
    if (faults.length) throw formRefusal({ password: faults });
    world.resetTokens.delete(text(verificationToken));
    guest.password = passwordHash(String(newPassword));
    end((session) => session.guest === guest.profile.userId);
    return { success: true };
  });
}
