import type { BrowserContext, Route } from '@playwright/test';
import { productionSettings as live } from '../src/app/core/settings/production-settings';

/** Where guests meet the builds that ship. */
const SHIPPED = {
  web: live.mealTimeMenubaseUrl!,
  catering: live.cateringbaseUrl!,
  kiosk: live.mealTimeMenubaseUrl!,
  phone: 'https://localhost', // where the phone's web view finds the app
};

type Shipped = keyof typeof SHIPPED;

/** A build as it ships, or what `npm start`, `npm start -- phone` and `npm start -- kiosk` serve. */
export type Deployment = Shipped | 'sandbox' | 'sandbox-phone' | 'sandbox-kiosk';

const isShipped = (deployment: Deployment): deployment is Shipped => deployment in SHIPPED;

/** The folder under dist/. */
export const buildOf = (deployment: Deployment): string => (isShipped(deployment) ? deployment : 'sandbox');

export function addressOf(deployment: Deployment, sandbox: string): string {
  if (isShipped(deployment)) return SHIPPED[deployment];
  const [, host] = deployment.split('-');
  return host ? sandbox.replace('//', `//${host}.`) : sandbox;
}

/**
 * Lets the sandbox answer for the site, the platform, Radar and the card services. Every other host can't be reached,
 * unless the journey answers for it with `page.route`, which goes first.
 */
export async function answerOutsideHosts(context: BrowserContext, deployment: Deployment, sandbox: string) {
  const hosts = [
    [live.apiBaseUrl!, `${sandbox}/api`],
    [live.radarBaseUrl!, `${sandbox}/radar`],
    [live.oloCheckoutJs!, `${sandbox}/pay/checkout.js`],
    [live.pciProxyJs!, `${sandbox}/pay/card-proxy.js`],
    ...[live.oloCheckoutJs!, live.pciProxyJs!].map((script) => [new URL('/pay', script).href, `${sandbox}/pay`]),
    [addressOf(deployment, sandbox), sandbox],
    [sandbox, sandbox], // the pictures that its answers name
  ];
  await context.route(/^https?:/, (route) => {
    const url = route.request().url();
    const [outside, inside] = hosts.find(([address]) => `${url}/`.startsWith(`${address}/`)) ?? [];
    return outside ? forward(route, inside + url.slice(outside.length)) : route.abort('namenotresolved');
  });
}

/** Answers a request to an outside host with what the sandbox says at `url`. */
export async function forward(route: Route, url: string): Promise<void> {
  const request = route.request();
  const { origin, ...headers } = request.headers(); // the sandbox admits only pages of this machine
  const body = request.postData();
  let answer: Parameters<Route['fulfill']>[0];
  try {
    const response = await fetch(url, { method: request.method(), headers, body, redirect: 'manual' });
    const kept = [...response.headers].filter(([name]) => !/^(content|transfer)-(encoding|length)$/.test(name));
    const access = origin && {
      'access-control-allow-origin': origin,
      'access-control-allow-credentials': 'true',
      'access-control-expose-headers': kept.map(([name]) => name).join(),
    };
    answer = {
      status: response.status,
      headers: { ...Object.fromEntries(kept), ...access },
      body: Buffer.from(await response.arrayBuffer()),
    };
  } catch {
    return route.abort('connectionreset'); // a fault that drops the connection, or the journey's end
  }
  await route.fulfill(answer);
}
