/*
 * Lays a dialog with the Turnstile widget over the page and reports the guest's answer through
 * callbacks. show builds the element once, makes the app behind it inert, loads the script and
 * renders the widget; hide undoes this and gives the focus back. The element and the opener are
 * kept between the two calls, and the caller decides when to hide.
 */
import { Injectable, inject } from '@angular/core';
import { settingsStore } from '../../../core/settings/settings-store';
import { TemplateService } from '../../../core/services/page/template-service';

interface Turnstile {
  render(
    container: string,
    options: {
      sitekey: string;
      callback: (token: string, preClearanceObtained: boolean) => void;
      'error-callback': (error: unknown) => void;
    },
  ): void;
}

/**
 * With render=explicit the script doesn't look for widgets by itself but waits for the render call
 * in show.
 */
const SCRIPT = 'https://challenges.cloudflare.com/turnstile/v0/api.js?render=explicit';

const INTRO = 'One more step before you proceed...';

const STYLES = `
  .turnstile_intro { margin: 50vh 0 0; color: white; text-align: center; }
  .turnstile-wrapper { display: flex; flex-flow: row nowrap; justify-content: center; }
`;

/** The bot defence's question to the guest, over the whole page. */
@Injectable({ providedIn: 'root' })
export class TurnstileOverlay {
  private readonly templateService = inject(TemplateService);
  private element?: HTMLElement;
  private opener: Element | null = null;

  /**
   * Shows the widget. `solved` may be called several times: a guest whose first answer gave no pre-clearance can go on.
   * Rejects when the widget can't be had.
   */
  async show(solved: (preClearanceObtained: boolean) => void, failed: (error: unknown) => void): Promise<void> {
    this.element ??= this.build();
    // Writing the content anew removes the widget of an earlier showing, so that render finds an
    // empty container.
    this.element.innerHTML = `<p class="turnstile_intro">${INTRO}</p><div class="turnstile-wrapper" id="turnstile_widget"></div>`;
    // Read before the app becomes inert and the dialog takes the focus. When the dialog is already
    // open, the first opener is kept, or hide would return the focus to the dialog itself.
    if (!this.element.isConnected) this.opener = document.activeElement;
    document.body.append(this.element);
    this.coverApp(true);
    this.element.focus();
    await this.templateService.loadScript(SCRIPT);
    // The script announces itself as a global; if it is missing after loading, the error makes
    // show reject.
    const { turnstile } = window as unknown as { turnstile?: Turnstile };
    if (!turnstile) throw new Error('The challenge script could not be loaded');
    turnstile.render('#turnstile_widget', {
      sitekey: settingsStore.cloudflareTurnstileSiteKey!,
      callback: (_token, preClearanceObtained) => solved(preClearanceObtained),
      'error-callback': failed,
    });
  }

  hide(): void {
    this.element?.remove();
    // Has to come before the focus call, since an element inside an inert tree can't be focused.
    this.coverApp(false);
    (this.opener as HTMLElement | null)?.focus();
  }

  /** Neither Tab nor a screen reader gets behind the question. */
  private coverApp(isCovered: boolean): void {
    document.querySelector('app-root')?.toggleAttribute('inert', isCovered);
  }

  private build(): HTMLElement {
    const styles = document.createElement('style');
    styles.textContent = STYLES;
    // Added to the page once, because show calls build only while there is no element.
    document.head.append(styles);
    const element = document.createElement('div');
    // Lets script focus the div without making it a stop for the Tab key.
    element.tabIndex = -1;
    element.setAttribute('role', 'dialog');
    element.setAttribute('aria-modal', 'true');
    element.setAttribute('aria-label', INTRO);
    element.style.cssText = 'position:fixed;inset:0;z-index:10000;background:rgba(0,0,0,.7);border:1px solid #888';
    return element;
  }
}
