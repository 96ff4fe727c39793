import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { AuthService } from '../rest/auth-service.ts';
import { enterpriseFolder, PublishedFiles } from './published-files.ts';

/** The texts and pictures that an enterprise publishes for its own pages. */
@Injectable({ providedIn: 'root' })
export class StaticContentService {
  readonly #rest = inject(AuthService);
  readonly #files = inject(PublishedFiles);

  getList<T>(enterpriseId: string | number): Observable<T> {
    return this.#rest.getStaticApiCall(`${enterpriseFolder(enterpriseId)}getting-started.json`);
  }
  getContentPagesList<T>(enterpriseId: string | number): Promise<T> {
    const folder = `${enterpriseFolder(enterpriseId)}custom_screen_static_content/`;
    const file = `${this.#files.language()}.json`;
    return this.#files.getStaticApiCall(folder + file, folder, file);
  }
}
