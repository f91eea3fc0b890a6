import { showStartFailure } from './start-failure';

describe('a start that fails', () => {
  it('says so in place of the page, with the reason as plain text', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    document.body.innerHTML = '<app-root>loading</app-root>';
    await showStartFailure(new TypeError('<b>no</b> storage'));
    const { textContent } = document.querySelector('app-root')!;
    expect(textContent).toBe('App failed to startTypeError: <b>no</b> storage');
    document.body.replaceChildren();
    vi.restoreAllMocks();
  });
});
