/*
 * Changes the password of a signed-in guest, or replaces a forgotten one in two steps. The reset
 * call stores a random token for the guest and mails a link with it; the confirm call turns the
 * token back into the guest. On both ways the new password must pass `passwordFaults`, and only
 * its hash is stored.
 */
import type { FastifyInstance } from 'fastify';
import { formRefusal, plainRefusal } from '../refusal.ts';
import { body, origin, signedIn, text } from '../request.ts';
import { letters } from '../rules/codes.ts';
import { endSessions, guestByEmail, passwordFits, passwordHash } from '../rules/guests.ts';
import type { World } from '../world.ts';

const PASSWORD_RULES: [RegExp, string][] = [
  [/^.{8,25}$/, 'must have 8 to 25 characters'],
  [/[A-Z]/, 'must have an upper-case letter'],
  [/[a-z]/, 'must have a lower-case letter'],
  [/\d/, 'must have a digit'],
  [/[#?!@$%^&*-]/, 'must have one of #?!@$%^&*-'],
];
/**
 * Returns all faults at once, an empty list meaning that the password is acceptable. `abcdefgh1`
 * breaks two rules: it has no upper-case letter and no special character.
 */
export const passwordFaults = (password: string): string[] =>
  PASSWORD_RULES.filter(([rule]) => !rule.test(password)).map(([, fault]) => fault);

export function passwordRoutes(api: FastifyInstance, world: World): void {
  api.post('/api/profiles/changepassword', (request) => {
    const guest = signedIn(world, request);
    const current = String(body(request)['currentPassword'] ?? '');
    const wanted = String(body(request)['newPassword'] ?? '');
    if (!passwordFits(current, guest.password)) throw formRefusal({ current_password: ['is invalid'] });
    // Comparing plain texts is enough, since `current` has just been checked against the stored
    // hash.
    if (wanted === current) throw formRefusal({ user: { password: ['cannot be same as current password'] } });
    const faults = passwordFaults(wanted);
    if (faults.length) throw formRefusal({ password: faults });
    guest.password = passwordHash(wanted);
    return { success: true };
  });

  api.post('/api/profiles/resetpassword', (request) => {
    const guest = guestByEmail(world, text(body(request)['email']));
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
    // Spent only after the new password has passed, so a refused one can be corrected through the
    // same link.
    world.resetTokens.delete(text(verificationToken));
    guest.password = passwordHash(String(newPassword));
    // All sessions of this guest end, so a device signed in before must sign in again.
    endSessions(world, (session) => session.guest === guest.profile.userId);
    return { success: true };
  });
}
