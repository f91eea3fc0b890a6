import type { FastifyInstance } from 'fastify';
import type { Fields } from '../records.ts';
import { STORES } from '../seed/stores.ts';
import type { World } from '../world.ts';

export function contentRoutes(api: FastifyInstance, world: World): void {
  const patched = (items: Fields[], name: string) => ({
    content: items.map((item) => world.patched('content', item, String(item['id']), String(item[name]))),
  });
  api.get('/api/content/type/TarvosOption/list', () => patched(world.content.options, 'name'));
  api.get('/api/content/type/TarvosContentModalPopup/list', () => patched(world.content.popUps, 'title'));

  // Log reports are kept by the record of requests.
  api.post('/webhook/log', (_request, reply) => reply.code(204).send());

  api.get('/sandbox-away', (_request, reply) => {
    const store = STORES.find(({ redirects }) => redirects);
    return reply
      .type('text/html; charset=utf-8')
      .send(
        `<!doctype html><html lang="en"><meta charset="utf-8"><title>Another site</title>` +
          `<h1>Another site</h1><p>${store?.name} takes its orders here and sent you along.</p></html>`,
      );
  });
}
