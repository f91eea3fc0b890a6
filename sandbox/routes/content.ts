/*
 * Serves two content lists, acknowledges two posts without acting on them, and renders a plain
 * page for guests sent to another site. Both lists are asked of the world on each request and
 * never held here.
 */
import type { FastifyInstance } from 'fastify';
import { STORES } from '../seed/stores.ts';
import type { World } from '../world.ts';

export function contentRoutes(api: FastifyInstance, world: World): void {
  api.get('/api/content/type/TarvosOption/list', () => ({ content: world.contentOf('options') }));
  api.get('/api/content/type/TarvosContentModalPopup/list', () => ({ content: world.contentOf('popUps') }));

  // Feedback from the phone's review prompt and log reports are kept by the record of requests.
  api.post('/api/olo/reviews/notify', () => ({ success: true }));
  api.post('/webhook/log', (_request, reply) => reply.code(204).send());

  api.get('/sandbox-away', (_request, reply) => {
    // Only the first store with `redirects` is named, whichever store the guest came from.
    const store = STORES.find(({ redirects }) => redirects);
    return reply
      .type('text/html; charset=utf-8')
      .send(
        `<!doctype html><html lang="en"><meta charset="utf-8"><title>Another site</title>` +
          `<h1>Another site</h1><p>${store?.name} takes its orders here and sent you along.</p></html>`,
      );
  });
}
