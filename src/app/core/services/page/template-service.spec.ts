/*
 * Plays the browser's part by firing `error` and `load` on the script elements by hand, to follow
 * one address through failure, retry and success.
 */
import { TemplateService } from './template-service';

describe('TemplateService', () => {
  const address = 'https://card-fields.test/checkout.js';
  const elements = () => [...document.head.querySelectorAll<HTMLScriptElement>(`script[src="${address}"]`)];
  afterEach(() => elements().forEach((element) => element.remove()));

  it('adds one element for two calls, tries again after a failure, and then never again', async () => {
    const service = new TemplateService();
    const failing = [service.loadScript(address), service.loadScript(address)];
    expect(elements()).toHaveLength(1);
    // Both calls wait on one shared promise, so a single event settles both.
    elements()[0].dispatchEvent(new Event('error'));
    expect((await Promise.all(failing)).map(({ loaded }) => loaded)).toEqual([false, false]);

    const second = service.loadScript(address);
    // The failed element stays in the head, so the retry's is the last one and the final count is
    // two.
    elements().at(-1)!.dispatchEvent(new Event('load'));
    expect(await second).toEqual({ script: address, loaded: true, status: 'Loaded' });
    expect(await service.loadScript(address)).toEqual({ script: address, loaded: true, status: 'Already Loaded' });
    expect(elements()).toHaveLength(2);
  });
});
