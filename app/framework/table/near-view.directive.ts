import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';

/** Emits once when the element nears the viewport, to load more rows ahead of time. */
@Directive({ selector: '[appNearView]' })
export class NearViewDirective {
  readonly appNearView = output<void>();

  constructor() {
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some((entry) => entry.isIntersecting)) return;
        observer.disconnect();
        this.appNearView.emit();
      },
      { rootMargin: '600px' },
    );
    observer.observe(inject<ElementRef<Element>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}
