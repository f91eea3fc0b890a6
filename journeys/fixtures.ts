import { resolve } from 'node:path';
import AxeBuilder from '@axe-core/playwright';
import { type Locator, type Page, test as base, expect } from '@playwright/test';
import { type Sandbox, createSandbox } from '../sandbox/app.ts';
import type { Entry } from '../sandbox/journal.ts';
import { toReferenceText } from '../src/app/core/state/store/reference-text';
import { encipher } from '../src/app/core/util/cipher';
import { type Deployment, addressOf, answerOutsideHosts, buildOf } from './deployments';

const LUNCH = { store: 1001, at: '20250304 12:10' };

/** The back end of one journey, with the built site, a world of its own and a clock that stands at lunch time. */
class JourneySandbox {
  private constructor(
    private readonly server: Sandbox,
    readonly now: Date,
  ) {}

  static async start(build: string): Promise<JourneySandbox> {
    const server = await createSandbox({ site: resolve(import.meta.dirname, `../dist/${build}/browser`) });
    const { now } = await call<{ now: string }>(server.address, 'POST', 'sandbox/clock', LUNCH);
    return new JourneySandbox(server, new Date(now));
  }

  get address(): string {
    return this.server.address;
  }

  /** The controls that docs/back-end.md lists. */
  control<T = unknown>(method: 'GET' | 'POST' | 'DELETE', path: string, body?: object): Promise<T> {
    return call(this.address, method, `sandbox/${path}`, body);
  }

  /** What the app itself would ask for; with a token, as that guest. */
  api<T = unknown>(method: string, path: string, body?: object, token?: string): Promise<T> {
    return call(this.address, method, `api/${path}`, body, token);
  }

  stop(): Promise<void> {
    return this.server.close();
  }
}

async function call<T>(address: string, method: string, path: string, body?: object, token?: string): Promise<T> {
  const headers = {
    ...(body && { 'Content-Type': 'application/json' }),
    ...(token && { Authorization: `Bearer ${token}` }),
  };
  const answer = await fetch(`${address}/${path}`, { method, headers, body: body && JSON.stringify(body) });
  if (!answer.ok) throw new Error(`${method} /${path}: ${answer.status} ${await answer.text()}`);
  return answer.json();
}

/** The answer of the control "requests": what the sandbox was asked, oldest first. */
export type Requests<Body = unknown> = (Entry & { body: Body })[];

/** A session as the sign-in answers it. */
interface Session {
  authToken: { token: string; expiresAt: number; refreshToken: string };
  profiles: { punchh: { loyaltyId: string; firstName: string } };
}

interface Journey {
  /** What the journey runs on: `test.use({ deployment: 'kiosk' })`, spelt out, since the scripts read it to build that. */
  deployment: Deployment;
  /** Promotions may come over the menu; off unless the journey is about them. */
  promotions: boolean;
  sandbox: JourneySandbox;
  /** Opens a session for the demo guest; the app finds it in the browser's storage when it starts. */
  signIn(): Promise<Session>;
  /**
   * To be called where a guest would stop and look: fails on what shuts out guests with a screen reader or a keyboard, and
   * keeps a picture of the screen at both widths in journeys/pictures.
   */
  look(name: string): Promise<void>;
}

export const test = base.extend<Journey>({
  deployment: ['sandbox', { option: true }],
  promotions: [false, { option: true }],

  sandbox: async ({ deployment }, use) => {
    const sandbox = await JourneySandbox.start(buildOf(deployment));
    await use(sandbox);
    await sandbox.stop();
  },

  baseURL: async ({ deployment, sandbox }, use) => use(addressOf(deployment, sandbox.address)),

  context: async ({ context, deployment, sandbox }, use) => {
    await context.addInitScript(markLeftPages);
    context.on('page', skipLeftPages);
    if (buildOf(deployment) !== 'sandbox') await answerOutsideHosts(context, deployment, sandbox.address);
    await use(context);
  },

  /** Its clock runs on from the sandbox's time (a stopped one would end no debounce and no cache); nothing may fail unseen. */
  page: async ({ page, sandbox, promotions }, use) => {
    const faults: string[] = [];
    page.on('pageerror', (error) => faults.push(error.message));
    page.on('response', (answer) => {
      if (answer.status() === 501) faults.push(`The sandbox does not answer ${answer.url()}`);
    });
    await page.clock.setSystemTime(sandbox.now);
    await page.addInitScript(forgetYoungFunctions);
    if (!promotions) await page.addInitScript(() => window === top && sessionStorage.setItem('WasModalOpen', 'true'));
    await use(page);
    expect(faults).toEqual([]);
  },

  signIn: async ({ page, sandbox }, use) =>
    use(async () => {
      const login = { email: 'dana.rivers@example.com', password: 'Sandbox-Pass1' };
      const session = await sandbox.api<Session>('POST', 'profiles/login', login);
      const { token, expiresAt, refreshToken } = session.authToken;
      const phrase = token.replace(/[^A-Za-z]/g, ''); // stored as `AuthToken` stores it
      const authToken = { token, expiresAt, refreshToken: encipher(refreshToken, phrase), ready: true };
      const appState = { authentication: { ...session, authToken }, authenticationOauth: authToken };
      await page.addInitScript(
        (text) => window === top && (localStorage.getItem('reduxStore') ?? localStorage.setItem('reduxStore', text)),
        toReferenceText({ appState, localAppState: {} }),
      );
      return session;
    }),

  look: async ({ page }, use, { title }) => {
    const journey = title.toLowerCase().replace(/\W+/g, '-');
    await use(async (name) => {
      const window = page.viewportSize()!;
      for (const size of [
        { width: 390, height: 844 },
        { width: 1440, height: 900 },
      ]) {
        await page.setViewportSize(size);
        await expectUsable(page);
        await page.screenshot({ path: `journeys/pictures/${journey}-${name}-${size.width}.png` });
      }
      await page.setViewportSize(window);
    });
  },
});

/** What the oldest browsers that we serve don't know yet, but for `URL.parse`, which Playwright's own sockets need. */
function forgetYoungFunctions(): void {
  const functions = { canParse: URL, withResolvers: Promise, groupBy: Object, fromAsync: Array };
  for (const [name, owner] of Object.entries(functions)) Reflect.deleteProperty(owner, name);
}

/**
 * Runs in the app. A page that has been left stays in the document: in full sight until the change of page is over, then
 * hidden or on its way out. Here it is marked in the same step in which the next one comes.
 */
function markLeftPages(): void {
  const entering = 'ion-router-outlet > :is(:not(.ion-page), .ion-page-invisible)';
  new MutationObserver((changes) => {
    for (const page of changes.flatMap(({ target, addedNodes }) => [...addedNodes, target])) {
      if (!(page instanceof Element && page.matches(entering))) continue;
      for (const each of page.parentElement!.children) each.toggleAttribute('data-left', each !== page);
    }
  }).observe(document, { subtree: true, childList: true, attributeFilter: ['class'] });
}

/** What a journey asks the page for, it finds where the guest is. `page.locator('body').getBy…` looks everywhere. */
function skipLeftPages(page: Page): void {
  const here = 'xpath=self::*[not(ancestor::*[@data-left])]'; // looks at what was found only
  for (const query of ['locator', 'getByRole', 'getByText', 'getByLabel', 'getByTitle'] as const) {
    const find = page[query].bind(page) as (...wanted: unknown[]) => Locator;
    Object.assign(page, { [query]: (...wanted: unknown[]) => find(...wanted).locator(here) });
  }
}

async function expectUsable(page: Page): Promise<void> {
  const check = new AxeBuilder({ page }).options({ resultTypes: ['violations'] }); // a long report costs seconds
  const { violations } = await check.exclude('[data-left]').analyze();
  const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
  expect(serious.map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target).join(', ')}`)).toEqual([]);
}

export { expect };
