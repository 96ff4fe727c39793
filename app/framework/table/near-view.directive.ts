import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';

/** Tells once that the reader comes near: the end of a list asks for more before it is seen. */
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
