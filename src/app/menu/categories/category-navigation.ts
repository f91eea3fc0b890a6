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

  constructor(private readonly page: HTMLElement) {}

  /**
   * Marks a category and brings its heading to the upper edge, below the bar on phones. The focus goes along, as with a link
   * within a page: the next press of Tab reaches the category's first product.
   */
  async scrollToCategory(slug: string, content: IonContent, duration: number): Promise<void> {
    this.selectedSlug = slug;
    this.destination = slug;
    const heading = await this.drawnHeading(slug);
    if (!heading) return;
    const area = await content.getScrollElement();
    const bar = this.page.querySelector<HTMLElement>('.c-menu__category-menu');
    const isAbove = bar && !isWide() && getComputedStyle(bar).position === 'sticky'; // in low windows it scrolls along
    const covered = isAbove ? bar.offsetHeight : 0;
    const distance = heading.getBoundingClientRect().top - area.getBoundingClientRect().top - covered - GAP;
    await content.scrollToPoint(null, area.scrollTop + distance, prefersCalm() ? 0 : duration);
    heading.focus({ preventScroll: true });
  }

  /**
   * Marks the first category in view, when another one was marked; between two headings, the one whose products show. Where
   * the menu ends, a chosen category can't reach the top: it stays marked until the guest scrolls on.
   */
  follow(slugs: string[]): boolean {
    const first = slugs.includes(this.destination!) ? this.destination : (slugs[0] ?? this.passed());
    this.destination = null;
    if (!first || !this.selectedSlug || first === this.selectedSlug) return false;
    this.selectedSlug = first;
    return true;
  }

  /** Slugs of the categories whose heading is wholly in view, from the top. */
  inView(): string[] {
    return this.headings()
      .filter(isInView)
      .map(({ dataset }) => dataset['slug']!);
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
    list.scrollTo({ left, behavior: prefersCalm() ? 'instant' : 'smooth' });
  }

  /** The categories below the first one are drawn a moment after the bar that leads to them. */
  private async drawnHeading(slug: string): Promise<HTMLElement | undefined> {
    const find = () => this.headings().find(({ dataset }) => dataset['slug'] === slug);
    for (let attempt = 0; attempt < 10 && !find(); attempt++) await new Promise((again) => setTimeout(again, 150));
    return find();
  }

  private headings(): HTMLElement[] {
    return [...this.page.querySelectorAll<HTMLElement>('.header_target_zone')];
  }

  /** The last category whose heading the guest has scrolled past. */
  private passed(): string | undefined {
    return this.headings().findLast((heading) => heading.getBoundingClientRect().top < 0)?.dataset['slug'];
  }
}

/** `innerWidth` would have the browser lay out the page first. */
export function isWide(): boolean {
  return matchMedia('(min-width: 1024px)').matches;
}

function prefersCalm(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches;
}

function isInView(element: Element): boolean {
  const { top, left, bottom, right, height } = element.getBoundingClientRect();
  const { innerHeight, innerWidth } = window;
  return height > 0 && top >= 0 && left >= 0 && bottom <= innerHeight && right <= innerWidth;
}
