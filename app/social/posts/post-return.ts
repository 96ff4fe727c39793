import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavigationService } from '../../core/navigation/navigation-service.ts';
import { STANDARD_HOME } from '../../core/session/session-service.ts';

/** Leaves a post's page without dropping the kept feed, which has followed all changes and keeps its place. */
@Injectable({ providedIn: 'root' })
export class PostReturn {
  readonly #history = inject(NavigationService);
  readonly #location = inject(Location);
  readonly #router = inject(Router);

  readonly back = (): void => {
    if (this.#history.getPreviousUrl()) this.#location.back();
    else void this.#router.navigateByUrl(STANDARD_HOME);
  };
}
