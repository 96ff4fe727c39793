/*
 * Translates a sport's name through the app's texts.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { sportText } from '../../../domain/sports/teams/sport.ts';

/** The names of sports in the person's language. */
@Injectable({ providedIn: 'root' })
export class SportNames {
  readonly #texts = inject(TranslateService);

  /**
   * An empty or missing name comes back empty, without a lookup.
   */
  of(name = ''): string {
    return name && sportText(name, (key) => this.#texts.instant(key) as string);
  }
}
