import { afterNextRender, DestroyRef, Directive, ElementRef, inject, output, signal } from '@angular/core';

/** Gives a frame the class "has-more" while it can be scrolled further sideways. */
@Directive({ selector: '[appMoreBeside]', host: { '[class.has-more]': 'hasMore()', '(scroll)': 'measure()' } })
export class MoreBesideDirective {
  readonly #frame = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly hasMore = signal(false);
  /** The content is wider than the frame. */
  readonly outgrown = output<void>();

  constructor() {
    const observer = new ResizeObserver(() => this.measure());
    afterNextRender(() => [this.#frame, ...this.#frame.children].forEach((element) => observer.observe(element)));
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  measure(): void {
    const { scrollWidth, clientWidth, scrollLeft } = this.#frame;
    this.hasMore.set(scrollWidth - clientWidth - Math.abs(scrollLeft) > 1);
    if (scrollWidth - clientWidth > 1) this.outgrown.emit();
  }
}
