import type { IonContent } from '@ionic/angular/ion-content';

/** Stands for the catering block among the slugs of the categories. */
export const CATERING = 'caterings';

const GAP = 15;

/** Between the category bar and the category headings of a menu page: scrolls to a heading, and tells which ones show. */
export class CategoryNavigation {
  /** The category that the bar marks. */
  selectedSlug: string | null = null;
  private readonly reported = new Set<string>();
  /** The category that a scroll of ours leads to. */
  private destination: string | null = null;

  /** `anchor` ends the ids of the page's headings: pages stay in the document, and ids must not repeat. */
  constructor(
    private readonly page: HTMLElement,
    private readonly anchor: string,
  ) {}

  heading(slug: string): HTMLElement | null {
    return this.page.querySelector(`[id="${CSS.escape(slug)}${this.anchor}"]`);
  }

  /** Brings a heading to the upper edge, below the bar on phones. False when there is no such heading. */
  async scrollTo(slug: string, content: IonContent, duration: number): Promise<boolean> {
    const heading = this.heading(slug);
    if (!heading) return false;
    const area = await content.getScrollElement();
    const bar = this.page.querySelector<HTMLElement>('.c-menu__category-menu');
    const covered = bar && !isWide() ? bar.offsetHeight : 0;
    const distance = heading.getBoundingClientRect().top - area.getBoundingClientRect().top - covered - GAP;
    const calm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    await content.scrollToPoint(null, area.scrollTop + distance, calm ? 0 : duration);
    return true;
  }

  /** Marks a category and scrolls to it. */
  async choose(slug: string, content: IonContent, duration: number): Promise<boolean> {
    this.selectedSlug = slug;
    this.destination = slug;
    return this.scrollTo(slug, content, duration);
  }

  /**
   * Marks the first category in view, when another one was marked. Where the menu ends, a chosen category can't reach the
   * top: it stays marked until the guest scrolls on.
   */
  follow(slugs: string[]): boolean {
    const first = slugs.includes(this.destination!) ? this.destination : slugs[0];
    this.destination = null;
    if (!first || !this.selectedSlug || first === this.selectedSlug) return false;
    this.selectedSlug = first;
    return true;
  }

  /** Slugs of the categories whose heading is wholly in view, from the top. */
  inView(): string[] {
    const headings = [...this.page.querySelectorAll('.header_target_zone')];
    return headings.filter(isInView).map(({ id }) => id.slice(0, -this.anchor.length));
  }

  /** Those of the categories that this visit has not reported yet. */
  unreported(slugs: string[]): string[] {
    const fresh = slugs.filter((slug) => !this.reported.has(slug));
    fresh.forEach((slug) => this.reported.add(slug));
    return fresh;
  }

  /** The next visit reports every category again. */
  forgetReported(): void {
    this.reported.clear();
  }

  /** On phones, moves the marked entry into the middle of the bar. */
  centreSelected(): void {
    const list = this.page.querySelector<HTMLElement>('.c-menu__category-menu ul');
    const entry = list?.querySelector('.active')?.closest('li');
    if (!list || !entry || isWide()) return;
    const left = entry.offsetLeft - list.clientWidth / 2 + entry.offsetWidth / 2;
    list.scrollTo({ left, behavior: matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth' });
  }
}

/** `innerWidth` would have the browser lay out the page first. */
function isWide(): boolean {
  return matchMedia('(min-width: 1024px)').matches;
}

function isInView(element: Element): boolean {
  const { top, left, bottom, right, height } = element.getBoundingClientRect();
  const { innerHeight, innerWidth } = window;
  return height > 0 && top >= 0 && left >= 0 && bottom <= innerHeight && right <= innerWidth;
}
