import { type AfterViewInit, Component, ElementRef, Input, NgZone, type OnDestroy, inject } from '@angular/core';
import type { AnimationItem } from 'lottie-web';
import { LoggerService } from '../../core/util/logger-service';

export interface AnimationOptions {
  /** The file, below "assets/lottie". */
  path: string;
  /** Milliseconds before it begins. */
  delay?: number;
}

/** What guests see who want nothing to move; the loading burger is complete there. */
const STILL_FRAME = 50;

/** Plays an animation over and over. The player's code comes with the first one. */
@Component({ selector: 'app-animation', template: '', host: { 'aria-hidden': 'true' }, styles: ':host{display:block}' })
export class AnimationComponent implements AfterViewInit, OnDestroy {
  @Input({ required: true }) options!: AnimationOptions;

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly zone = inject(NgZone);
  private readonly logger = inject(LoggerService).for('AnimationComponent');
  private animation?: AnimationItem;
  private destroyed = false;

  ngAfterViewInit(): void {
    void this.zone.runOutsideAngular(() => this.play()); // a frame of it changes nothing on the page
  }

  ngOnDestroy(): void {
    this.destroyed = true;
    this.animation?.destroy();
  }

  private async play(): Promise<void> {
    const { delay } = this.options;
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay));
    if (this.destroyed) return;
    try {
      const { default: player } = await import('lottie-web/build/player/lottie_light');
      if (this.destroyed) return;
      const stands = matchMedia('(prefers-reduced-motion: reduce)').matches;
      const animation = player.loadAnimation({ container: this.host, path: this.options.path, autoplay: !stands });
      this.animation = animation;
      if (stands) animation.addEventListener('DOMLoaded', () => animation.goToAndStop(STILL_FRAME, true));
    } catch (failure) {
      this.logger.warn('no animation', failure);
    }
  }
}
