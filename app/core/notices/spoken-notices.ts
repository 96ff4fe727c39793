import { LiveAnnouncer } from '@angular/cdk/a11y';
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** Tells screen readers what the page only shows, such as a line that is gone. */
@Injectable({ providedIn: 'root' })
export class SpokenNotices {
  readonly #announcer = inject(LiveAnnouncer);
  readonly #texts = inject(TranslateService);

  /** Replaces the notice before it. */
  say(text: string, values?: Readonly<Record<string, unknown>>): void {
    void this.#announcer.announce(this.#texts.instant(text, values) as string);
  }
}
