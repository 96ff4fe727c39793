import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { GOING_BACK } from '../../core/navigation/page-navigation.ts';

/** Pages about a record, and its forms, lie behind the lists. */
const isBehind = (address = '') => /\/(\d+|create)(\/|$)/.test(address.split('?')[0]!);

/** Says from which side a phone's page comes in: a record from the right, and a list that is returned to from the left. */
@Injectable()
export class PageMotion {
  readonly #router = inject(Router);

  start(outlet: HTMLElement): void {
    const page = outlet.querySelector<HTMLElement>(':scope > router-outlet + *');
    const navigation = this.#router.currentNavigation();
    if (!page || !navigation) return;
    const [before, now] = [navigation.previousNavigation?.finalUrl, navigation.finalUrl].map((url) =>
      isBehind(url?.toString()),
    );
    const isBack = navigation.trigger === 'popstate' || navigation.extras.info === GOING_BACK;
    // The browser's Forward is no way back.
    const from = isBack && (before || !now) ? 'left' : now ? 'right' : '';
    if (from && navigation.previousNavigation) page.dataset['from'] = from;
    else delete page.dataset['from'];
  }
}
