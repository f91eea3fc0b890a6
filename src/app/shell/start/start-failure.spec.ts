/*
 * Hands `showStartFailure` an error whose message contains markup, and checks that the loading
 * text gives way to an alert with a retry button and that the page's text reveals nothing of the
 * error.
 */
import { showStartFailure } from './start-failure';

describe('a start that fails', () => {
  it("says so in place of the page, in a guest's words and with a way on", async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    document.body.innerHTML = '<app-root>loading</app-root>';
    await showStartFailure(new TypeError('<b>no</b> storage'));
    expect(document.querySelector('app-root')!.textContent).not.toMatch(/loading|TypeError|storage/);
    expect(document.querySelector('[role=alert] button')?.textContent).toBe('Try Again');
    document.body.replaceChildren();
    vi.restoreAllMocks();
  });
});
