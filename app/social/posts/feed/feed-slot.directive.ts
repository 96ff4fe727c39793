import { DestroyRef, Directive, ElementRef, inject, signal } from '@angular/core';

/** A card's place in a long feed. Far from the window it is left empty at exactly the card's height. */
@Directive({ selector: '[appFeedSlot]', exportAs: 'feedSlot', host: { '[style.height.px]': 'height()' } })
export class FeedSlotDirective {
  /** Undefined while the card is drawn. */
  readonly height = signal<number | undefined>(undefined);

  constructor() {
    const slot = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const isInUse = () =>
      slot.matches(':focus-within') ||
      [...slot.querySelectorAll<HTMLMediaElement>('audio, video')].some((player) => !player.paused);
    const observer = new IntersectionObserver(
      (entries) => {
        const { isIntersecting, boundingClientRect } = entries.at(-1)!;
        if (isIntersecting) this.height.set(undefined);
        // A kept page is out of the document, where nothing has a height.
        else if (boundingClientRect.height && !isInUse()) this.height.set(boundingClientRect.height);
      },
      { rootMargin: '200% 0px' },
    );
    observer.observe(slot);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}
