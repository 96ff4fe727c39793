import { Directive, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { AttributeDefinition } from '../../domain/admin/config/attribute-definition.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { pageSettingEnum } from '../../domain/constants/rights.ts';
import { CommonService } from './common-service.ts';
import { ActionSheet, type SheetEntry } from './dialogs/action-sheet.ts';
import { LoggerService } from './logger.ts';
import type { QueryParams } from './navigation/page-navigation.ts';
import { AttributeDefinitions } from './records/attribute-definitions.ts';
import { Refusals } from './rest/refusals.ts';
import { isEditable, secondInitial } from './records/record-owner.ts';
import type { ApiError } from './rest/api-error.ts';
import { saveFile } from './save-file.ts';
import { session } from './session/session.ts';

/** Base class of hand-written pages; the record engines give their pages the same. */
@Directive()
export abstract class BasePageComponent {
  protected readonly route = inject(ActivatedRoute);
  readonly commonService = inject(CommonService);
  readonly #refusals = inject(Refusals);
  readonly #sheet = inject(ActionSheet);
  /** The error line: a key or a finished text. */
  readonly error = signal('');
  /** What the page's records can have beyond their fixed fields. */
  readonly attributes = signal<readonly AttributeDefinition[]>([]);
  readonly #definitions = inject(AttributeDefinitions);
  readonly #logger = inject(LoggerService);

  roleRightsValidationByPage(page: string, setting?: string, field?: string): boolean {
    return this.commonService.page(page, setting ?? pageSettingEnum.ACTIONS, field);
  }
  roleRightsValidation(menu: string, submenu: string, field: string): boolean {
    return this.commonService.byMenu(menu, submenu, field);
  }
  lookupLanguageTranslations(lookupId: number | string | undefined): string {
    return this.commonService.lookupLanguageTranslations(lookupId);
  }
  /** Explains a refusal in the error line, or in a notice when it has no line of its own. */
  commonErrorCodes(error: ApiError): void {
    const line = this.#refusals.explain(error);
    if (line) this.error.set(line);
  }
  downLoadFile(data: BlobPart, name: string, type?: string): void {
    saveFile(data, name, type);
  }
  async attributesList(page: PageKind, enterpriseId: number | string, facilityType?: number | string): Promise<void> {
    try {
      this.attributes.set(await this.#definitions.of(page, enterpriseId, facilityType));
    } catch (error) {
      this.#logger.setLoggerError('BasePageComponent', 'attributesList', error);
    }
  }
  redirectToPageByNavigationURL(segments: readonly string[], _flag: boolean, queryParams: QueryParams): Promise<void> {
    return this.commonService.redirectToUrl(segments, false, false, queryParams);
  }
  getSecondChar(name: string): string {
    return secondInitial(name);
  }
  presentActionSheet(entries: readonly SheetEntry[]): Promise<void> {
    return this.#sheet.present(entries);
  }
  getIsEditAction(record: object | undefined): boolean {
    return isEditable(record, {
      profileId: session.me,
      enterpriseId: session.enterpriseId,
      role: session.role,
    });
  }
  /** Leaves without saving. */
  cancel(): Promise<void> {
    return this.commonService.redirectToPreviousUrl();
  }
}
