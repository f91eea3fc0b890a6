import type { FastifyRequest } from 'fastify';
import type { Fields } from './records.ts';
import { refusal } from './refusal.ts';
import type { Guest, Session } from './state.ts';
import type { World } from './world.ts';

/** What the routes read from a request: outside input, so every value is taken only in the type it should have. */

const record = (value: unknown): Fields =>
  value && typeof value === 'object' && !Array.isArray(value) ? (value as Fields) : {};

export const body = (request: FastifyRequest): Fields => record(request.body);
export const query = (request: FastifyRequest): Record<string, string | undefined> =>
  Object.fromEntries(
    Object.entries(record(request.query)).map(([key, value]) => [key, String(Array.isArray(value) ? value[0] : value)]),
  );
export const params = (request: FastifyRequest): Record<string, string> =>
  record(request.params) as Record<string, string>;

export const text = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
export const textOrNull = (value: unknown): string | null => text(value) || null;
export const records = (value: unknown): Fields[] => (Array.isArray(value) ? value.map(record) : []);

export const pathOf = (request: FastifyRequest): string => request.url.split('?')[0];
export const origin = (request: FastifyRequest): string => `http://${request.headers.host}`;

/** The catering site is told by the address of the page that asks. */
export const isCatering = (request: FastifyRequest): boolean => (request.headers.referer ?? '').includes('catering');

export const bearer = (request: FastifyRequest): string =>
  /^Bearer (.+)$/i.exec(request.headers.authorization ?? '')?.[1] ?? '';

export function sessionOf(world: World, request: FastifyRequest): Session | undefined {
  const session = world.sessions.get(bearer(request));
  return session && session.expiresAt > world.now ? session : undefined;
}

/** The guest of the request, if there is one: an unknown or ended session counts as none. */
export const guestOf = (world: World, request: FastifyRequest): Guest | undefined =>
  world.guests.get(sessionOf(world, request)?.guest ?? '');

/** The guest of a request that needs one. */
export function signedIn(world: World, request: FastifyRequest): Guest {
  const guest = guestOf(world, request);
  if (!guest) throw refusal(101);
  return guest;
}
