import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, type Observable } from 'rxjs';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { enterpriseFolder } from '../../core/configuration/published-files.ts';
import { AuthService } from '../../core/rest/auth-service.ts';

/** An enterprise as visitors see it before they enter it. */
export interface EnterpriseTile {
  ID: number;
  _id: number;
  enterprise_name: string;
  short_name: string;
  enterprise_icon_file_path?: string;
  enterprise_icon?: string;
  allow_child_enterprises?: boolean;
  is_predefined?: boolean;
  enterprise_type?: { lookup_name: string };
  date_format?: string;
  enterpriseIconFile?: string;
  enterpriseBgColor?: string;
}

/** What visitors may read of enterprises without having signed in. */
@Injectable({ providedIn: 'root' })
export class DemoEnterprisesService {
  readonly #rest = inject(AuthService);

  getAll(
    skip: string,
    limit: string,
    sort: string,
    more: string,
    topLevel: boolean,
    parentId?: number,
  ): Observable<EnterpriseTile[]> {
    const level = topLevel ? '&isNoChildEnterprise=true' : parentId ? `&parententerpriseid=${parentId}` : '';
    return this.#rest.getApiCallWithOutToken(
      `api/v1/enterprises?skip=${skip}&limit=${limit}&sort=${sort}&type=drop${more}${level}`,
    );
  }

  get(enterpriseId: number | string): Observable<EnterpriseTile[]> {
    return this.#rest.getApiCallWithOutToken(`api/v1/enterprises/${enterpriseId}?type=drop`);
  }

  /** The enterprise's look and first page; nothing at all when they can't be read. */
  getDefaultviewData(enterpriseId: number | string, folder: string, subfolder = ''): Observable<DefaultUiSettings> {
    const path = `${enterpriseFolder(enterpriseId)}${folder}/${subfolder && `${subfolder}/`}defaultUI.json`;
    return this.#rest
      .getApiCallWithOutToken<DefaultUiSettings>(`api/v1/assetsdata?filepath=${path}`)
      .pipe(catchError(() => EMPTY));
  }
}
