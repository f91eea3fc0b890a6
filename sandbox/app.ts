/*
 * Runs a stand-alone server that plays the app's API for tests, along with its pictures and, on
 * request, the built app. A request is first checked for a loopback name, then has its body read,
 * and on API paths it is journalled and disturbed before its route answers. One World, one Faults
 * and one Journal are made per sandbox and shared by the API and the control routes. The hooks and
 * body parser are set before the routes. Two listeners, for IPv4 and IPv6, feed the same routing.
 */
import { fileURLToPath } from 'node:url';
import { constants } from 'node:zlib';
import { createServer } from 'node:http';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import compress from '@fastify/compress';
import files from '@fastify/static';
import fastify from 'fastify';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { Faults, faultAnswer } from './faults.ts';
import type { Fault } from './faults.ts';
import { Journal } from './journal.ts';
import type { Entry } from './journal.ts';
import { Refusal, errorBody, plainRefusal } from './refusal.ts';
import { pathOf, query } from './request.ts';
import { basketRoutes } from './routes/baskets.ts';
import { cardEntryRoutes } from './routes/card-entry.ts';
import { contentRoutes } from './routes/content.ts';
import { controlRoutes } from './routes/controls.ts';
import { loyaltyRoutes } from './routes/loyalty.ts';
import { menuRoutes } from './routes/menus.ts';
import { orderRoutes } from './routes/orders.ts';
import { passwordRoutes } from './routes/passwords.ts';
import { paymentRoutes } from './routes/payment.ts';
import { profileRoutes } from './routes/profiles.ts';
import { savedDataRoutes } from './routes/saved-data.ts';
import { scanToPayRoutes } from './routes/scan-to-pay.ts';
import { geocodingRoutes, storeRoutes } from './routes/stores.ts';
import { tripRoutes } from './routes/trips.ts';
import { iso } from './rules/time.ts';
import { World } from './world.ts';

/**
 * Types for the two properties that createSandbox adds with decorateRequest. Both stay undefined
 * on requests that don't pass through the API's preHandler.
 */
declare module 'fastify' {
  interface FastifyRequest {
    fault: Fault | undefined;
    entry: Entry | undefined;
  }
}

export interface SandboxOptions {
  /** 0 takes a free one. */
  port?: number;
  /** The folder of a built app to serve along with the API. */
  site?: string;
  /** The host name to which pages asked for at "localhost" are sent on, such as "kiosk.localhost". */
  home?: string;
}

export interface Sandbox {
  address: string;
  close(): Promise<void>;
}

/**
 * Paths under these get a 501 when no route knows them, and are never answered with a page of the
 * site. A new API prefix has to be added here for both.
 */
const API = ['/api', '/radar', '/webhook', '/pay'];
/**
 * Spelled out because browsers take "*" literally in this header when credentials are allowed. A
 * header that the app starts to send across origins must be added.
 */
const ALLOWED_HEADERS =
  'Authorization, Content-Type, clientid, x-qvapi-trace-id, x-qvapi-session-id, x-app-version, quorva-platform, ' +
  'x-quorva-api, perimeterX, X-Device-Id, punchh-app-device-id, punchh-user-agent, RestaurantExtRef, KountSessionId, ' +
  'Cache-Control, Pragma, ui-cache-ttl, ui-cache-key, ui-update-cache, ui-cache-clear, ui-transformer, ' +
  'ui-response-transformer';

/**
 * Anchored at both ends: "kiosk.localhost" passes, "localhost.example.com" does not.
 */
const isLoopback = (name: string) => /^(([\w-]+\.)*localhost|127\.0\.0\.1|\[::1\])$/i.test(name);
const hostName = (address: string): string => {
  try {
    return new URL(address).hostname;
  } catch {
    // An unreadable address, such as the origin "null", becomes an empty name, which isLoopback
    // turns down.
    return '';
  }
};

/** Only pages of this machine may talk to the sandbox, and only by a name of this machine. */
async function admit(request: FastifyRequest, reply: FastifyReply): Promise<void> {
  const from = request.headers.origin;
  // Host is parsed as an address to take off its port: "localhost:4200" becomes "localhost".
  // Checking it as well as the origin turns away foreign names that resolve to this machine.
  if (!isLoopback(hostName(`http://${request.headers.host}`)) || (from && !isLoopback(hostName(from)))) {
    throw plainRefusal('The sandbox answers this machine only.', 403);
  }
  if (!from) return;
  // The origin is repeated because "*" is not allowed together with credentials. Vary keeps a
  // cache from giving one origin's answer to another.
  reply.headers({ 'Access-Control-Allow-Origin': from, 'Access-Control-Allow-Credentials': 'true', Vary: 'Origin' });
  // A browser's preflight ends here, so it reaches neither the journal nor the faults and uses up
  // no hit.
  if (request.method === 'OPTIONS' && request.headers['access-control-request-method']) {
    reply.headers({
      'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, DELETE',
      'Access-Control-Allow-Headers': ALLOWED_HEADERS,
      'Access-Control-Max-Age': '600',
    });
    await reply.code(204).send();
  }
}

function answerFailure(error: unknown, request: FastifyRequest, reply: FastifyReply): void {
  // Fastify's own errors bring a statusCode; anything without one counts as a 500.
  const status = (error as { statusCode?: number }).statusCode ?? 500;
  const known = error instanceof Refusal ? error : plainRefusal((error as Error).message, status);
  if (known.status >= 500) console.error(error);
  reply.code(known.status).send(errorBody(pathOf(request), known));
}

/** Every body is read as JSON whatever its type is called; an empty one is no body. */
function readBodies(server: FastifyInstance): void {
  // The built-in parsers would otherwise go before the "*" one for the types they know.
  server.removeAllContentTypeParsers();
  server.addContentTypeParser('*', { parseAs: 'string' }, (_request, text, done) => {
    try {
      // JSON.parse throws on empty text, so that case is sorted out first.
      done(null, text ? JSON.parse(text as string) : undefined);
    } catch {
      done(plainRefusal('The request is not JSON.'));
    }
  });
}

/** Records what comes in, and lets faults and the set latency loose on it. */
function disturb(api: FastifyInstance, world: World, faults: Faults, journal: Journal): void {
  // Runs at preHandler because the body has been parsed by then and can be recorded.
  api.addHook('preHandler', async (request, reply) => {
    const { method, headers, body } = request;
    const path = pathOf(request);
    world.untouched = false;
    // Recorded before the fault is looked up, so a request that gets dropped is still listed, with
    // its status left null.
    request.entry = journal.add({ at: iso(world.now), method, path, query: query(request), headers, body });
    const fault = faults.take(method, path);
    // The two add up: a latency of 200 and a fault's delay of 1500 make 1700 ms.
    const delay = world.settings.latency + (fault?.delay ?? 0);
    if (delay) await wait(delay);
    if (!fault) return;
    request.fault = fault;
    // The route does its work as usual; the onSend hook below then spoils the answer.
    if (fault.after) return;
    if (fault.drop) {
      // Tells Fastify that no reply will come from it. The route is not run, so nothing changes in
      // the world.
      reply.hijack();
      request.raw.socket.destroy();
      return;
    }
    const answer = faultAnswer(fault, path);
    // Without an answer, as with a fault that only delays or merges, the request goes on to its
    // route.
    if (answer)
      await reply
        .code(answer.status)
        .headers(fault.headers ?? {})
        .send(answer.body);
  });

  api.addHook('onSend', async (request, reply, payload) => {
    const { fault, entry } = request;
    let sent = payload;
    // By now the route has made its change, and only the answer is lost.
    if (fault?.after && fault.drop) request.raw.socket.destroy();
    const answer = fault?.after ? faultAnswer(fault, pathOf(request)) : undefined;
    if (answer) {
      reply
        .code(answer.status)
        .headers(fault?.headers ?? {})
        .type('application/json; charset=utf-8');
      sent = JSON.stringify(answer.body);
    } else if (fault?.merge && typeof payload === 'string') {
      // A shallow merge: a field of the fault replaces the whole field of the same name, nested
      // values included.
      sent = JSON.stringify({ ...JSON.parse(payload), ...fault.merge });
    }
    // The length was that of the old text and would cut off the new one or leave the client
    // waiting.
    if (sent !== payload) reply.removeHeader('content-length');
    if (entry && !(fault?.after && fault.drop)) entry.status = reply.statusCode;
    return sent;
  });
}

function apiRoutes(api: FastifyInstance, world: World): void {
  storeRoutes(api, world);
  geocodingRoutes(api);
  tripRoutes(api, world);
  menuRoutes(api, world);
  basketRoutes(api, world);
  paymentRoutes(api, world);
  cardEntryRoutes(api, world);
  orderRoutes(api, world);
  savedDataRoutes(api, world);
  profileRoutes(api, world);
  passwordRoutes(api, world);
  loyaltyRoutes(api, world);
  scanToPayRoutes(api, world);
  contentRoutes(api, world);
  for (const prefix of API) {
    // The router prefers a more exact path, so this wildcard gets only what the routes above don't
    // have.
    api.all(`${prefix}/*`, () => {
      throw new Refusal(900, 'Not part of the sandbox', 501);
    });
  }
}

function isPageOfSite(request: FastifyRequest): boolean {
  const isPage = request.method === 'GET' && (request.headers.accept ?? '').includes('text/html');
  // The slash is part of the comparison: "/api/x" is kept out, "/apix" is not.
  return isPage && !['/media', '/sandbox', ...API].some((prefix) => pathOf(request).startsWith(`${prefix}/`));
}

async function serveSite(server: FastifyInstance, site: string): Promise<void> {
  await server.register(files, {
    root: site,
    cacheControl: false,
    preCompressed: true,
    setHeaders: (reply, path) => {
      // Eight or more letters, digits or underscores before the extension count as a hash, as in
      // "main-1A2B3C4D.js". Such a file is cached for a year; "index.html" is checked with the
      // server each time.
      const hashed = /[-.][A-Za-z0-9_]{8,}\.\w+$/.test(path);
      reply.setHeader('Cache-Control', hashed ? 'public, max-age=31536000, immutable' : 'no-cache');
    },
  });
}

/** Starts a sandbox with a world of its own. It listens on the loopback addresses and nowhere else. */
export async function createSandbox({ port = 0, site, home }: SandboxOptions = {}): Promise<Sandbox> {
  const world = new World();
  const faults = new Faults();
  const journal = new Journal();
  const server = fastify({
    forceCloseConnections: true,
    routerOptions: { ignoreTrailingSlash: true, maxParamLength: 500 },
  });
  server.decorateRequest('fault', undefined);
  server.decorateRequest('entry', undefined);
  readBodies(server);
  // Goes before the redirect, as hooks run in the order they are added.
  server.addHook('onRequest', admit);
  server.addHook('onRequest', async (request, reply) => {
    // Only the bare name is sent on, so a page already at a home like "kiosk.localhost" doesn't go
    // round in circles.
    if (!home || request.hostname !== 'localhost' || !isPageOfSite(request)) return;
    await reply.redirect(`http://${home}:${request.port}${request.url}`);
  });
  server.addHook('onSend', async (_request, reply) => {
    // Pictures and the built app have their own rule.
    if (!reply.getHeader('Cache-Control')) reply.header('Cache-Control', 'no-store');
  });
  server.setErrorHandler(answerFailure);
  // Awaited before the routes, since the plugin attaches itself to each route as it is declared.
  await server.register(compress, {
    encodings: ['br', 'gzip'],
    brotliOptions: { params: { [constants.BROTLI_PARAM_QUALITY]: 4 } },
    zlibOptions: { level: 5 },
  });

  // A scope of its own keeps these hooks off the controls, pictures and site files. A fault that
  // hits every path can thus still be deleted through the controls.
  await server.register(async (api) => {
    disturb(api, world, faults, journal);
    apiRoutes(api, world);
  });
  await server.register(async (controls) => controlRoutes(controls, world, faults, journal), { prefix: '/sandbox' });
  // Only one registration may add sendFile to the reply. With a site, that is the site's, as the
  // not-found handler sends index.html from there.
  await server.register(files, {
    root: fileURLToPath(new URL('media/', import.meta.url)),
    prefix: '/media/',
    decorateReply: !site,
    cacheControl: false,
    setHeaders: (reply) => void reply.setHeader('Cache-Control', 'public, max-age=86400'),
  });
  if (site) await serveSite(server, site);
  server.setNotFoundHandler((request, reply) => {
    // Addresses that only the app's own router knows get its start page, so they can be opened
    // directly.
    if (site && isPageOfSite(request)) return reply.header('Cache-Control', 'no-cache').sendFile('index.html');
    return reply.code(404).send(errorBody(pathOf(request), { num: 900, message: 'Not found.' }));
  });

  await server.listen({ host: '127.0.0.1', port });
  // Read back from the server, because a `port` of 0 leaves the choice to the system.
  const taken = (server.server.address() as AddressInfo).port;
  const second = createServer((request, response) => server.routing(request, response));
  try {
    await listenOnIpv6(second, taken);
  } catch (failure) {
    // The first listener is already open and has to go before another try or the throw. A port
    // that the caller asked for is not swapped for another.
    await server.close();
    if (port === 0) return createSandbox({ port, site, home }); // the free port was free on one of the two addresses only
    throw failure;
  }
  return {
    address: `http://localhost:${taken}`,
    close: async () => {
      second.close();
      // Ends connections that are still open, which close alone would wait for.
      second.closeAllConnections();
      await server.close();
    },
  };
}

/** Browsers try ::1 for "localhost" first. A machine without that address is served by the other one alone. */
const listenOnIpv6 = (server: Server, port: number): Promise<void> =>
  new Promise((resolve, reject) => {
    // Only a port in use is a failure. Other errors, such as a missing ::1, count as done, and the
    // sandbox goes on with IPv4 alone.
    server.once('error', (error: NodeJS.ErrnoException) => (error.code === 'EADDRINUSE' ? reject(error) : resolve()));
    server.listen({ host: '::1', port, ipv6Only: true }, resolve);
  });
