import { afterNextRender, type Injector } from '@angular/core';

/** What a grid marks comes before its message, which may stand far below. */
const FAULTS = '[data-cell][aria-invalid], mat-error, [role=alert]';

/** Focus alone leaves a message below the edge of a long dialog, or behind the form's buttons. */
export function scrollToMessage(host: Element, injector: Injector): void {
  const scroll = () => (host.querySelector(FAULTS) ?? host).scrollIntoView?.({ block: 'center', behavior: 'instant' });
  afterNextRender({ read: scroll }, { injector });
}
