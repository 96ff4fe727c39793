import { inject, Injectable } from '@angular/core';
import { OwnEmployment } from '../../../core/users/own-work-resource.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';
import { PostReader } from '../post-reader.ts';

/** The feed is the first page after sign-in, so it stores what the work pages read about the person. */
@Injectable({ providedIn: 'root' })
export class OwnWorkResource {
  readonly #own = inject(OwnEmployment);
  readonly #pages = inject(PublishedPages);
  readonly #reader = inject(PostReader);

  async getWorkResourceName(): Promise<void> {
    // Guests and fans are no employees, and get no list of them.
    const mayWorkHere = !this.#reader.isGuest && this.#reader.role !== 'ENTERPRISE_EXTERNAL_USER';
    const hasPage = mayWorkHere && (await this.#pages.of('WORK_RESOURCES').catch(() => undefined));
    if (hasPage) await this.#own.getWorkResourceName('PostsListComponent');
  }
}
