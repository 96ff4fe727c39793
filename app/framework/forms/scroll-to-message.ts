import { afterNextRender, type Injector } from '@angular/core';

/** Focus alone leaves a message below the edge of a long dialog, or behind the form's buttons. */
export function scrollToMessage(host: Element, injector: Injector): void {
  const scroll = () =>
    (host.querySelector('mat-error, [role=alert]') ?? host).scrollIntoView?.({ block: 'center', behavior: 'instant' });
  afterNextRender({ read: scroll }, { injector });
}
