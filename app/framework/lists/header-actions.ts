import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { pageActionTypeEnum } from '../../../domain/constants/vocabulary.ts';
import { isPossible } from '../../../domain/records/action-rules.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Spreadsheets, WORKBOOK } from '../../core/records/spreadsheets.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Collections } from '../../core/rest/collections.ts';
import { inOwnLanguage } from '../../core/rest/in-own-language.ts';
import { saveFile } from '../../core/save-file.ts';
import type { PageActionItem } from '../header/page-header-items.ts';
import type { PageContext } from '../kinds/kind.ts';
import type { PageContexts } from '../kinds/page-context.ts';
import type { ImportSubject } from './import-data-popup.component.ts';
import type { HeaderAction } from './list-declaration.ts';
import { ListState } from './list-state.ts';

/** Brings records in from a workbook; the server knows the import by this name. */
export const importing = <T>(
  pageName: string,
  {
    title,
    page,
    ids,
    noFile,
    apiUrl,
    hint,
    updates,
    ...own
  }: Partial<HeaderAction<T>> & Partial<Omit<ImportSubject, 'pageName' | 'enterpriseId'>> = {},
): HeaderAction<T> => ({
  label: 'COMMON_BUTTONS.BUTTON_IMPORT',
  icon: 'file-import',
  right: 'IMPORT',
  async run({ kind, enterprise }) {
    const [dialogs, list] = [inject(Dialogs), inject(ListState)];
    const { ImportDataPopupComponent } = await import('./import-data-popup.component.ts');
    const imported = await dialogs.open(ImportDataPopupComponent, {
      id: ids?.dialog ?? 'importDataModal',
      data: {
        pageName,
        title: title ?? kind.title,
        page,
        ids,
        noFile,
        apiUrl,
        hint,
        updates,
        enterpriseId: enterprise.enterprise_id,
      },
    });
    // An import writes in batches of its own, so its reply names no stale collections.
    if (imported) await list.reload();
  },
  ...own,
});

/** Downloads the list as a workbook, narrowed as it is on the screen. `empty` is the warning when there is nothing. */
export const reporting = <T>({
  empty = 'LISTS.NOTHING_TO_REPORT',
  ...own
}: Partial<HeaderAction<T>> & { readonly empty?: string } = {}): HeaderAction<T> => ({
  label: 'LISTS.REPORT',
  icon: 'file-arrow-down',
  right: true,
  async run({ kind, query }) {
    const [collections, spreadsheets, notices] = [inject(Collections), inject(Spreadsheets), inject(UiUtilsService)];
    try {
      const { fileName } = await collections
        .of(kind.core)
        .special<{ fileName: string }>('report', [...query, inOwnLanguage()], true);
      saveFile(await firstValueFrom(spreadsheets.reportlist(fileName)), fileName, WORKBOOK);
    } catch (error) {
      const { status } = parseApiError(error);
      if (status !== 422 && status !== 413) throw error;
      notices.displayWarningMessage(status === 422 ? empty : 'LISTS.TOO_MUCH_TO_REPORT');
    }
  },
  ...own,
});

/** What the list as a whole offers this person, by name: Create first, then the declared actions. */
export function headerActionsOf(
  context: PageContext<StoredRecord>,
  contexts: PageContexts,
): Record<string, HeaderAction<StoredRecord>> {
  const { core, list, create } = context.kind;
  const CREATE: HeaderAction<StoredRecord> = {
    label: 'COMMON_BUTTONS.BUTTON_CREATE',
    icon: 'plus',
    right: list!.create ?? (create ? 'CREATE' : false),
    go: ({ pathTo }) => pathTo('create'),
  };
  const isOffered = ([name, { right }]: [string, HeaderAction<StoredRecord>]) =>
    contexts.allows(right ?? (name as RightsField), context) &&
    (name !== 'CREATE' || isPossible(core, name, context.parentValues, context, context.parent));
  return Object.fromEntries(Object.entries({ CREATE, ...list!.header }).filter(isOffered));
}

export const headerItemsOf = (actions: Record<string, HeaderAction<StoredRecord>>): PageActionItem[] =>
  Object.entries(actions).map(([actionName, { label, icon, go }]) => ({
    actionName,
    displayName: label,
    actionType: go ? pageActionTypeEnum.URL : pageActionTypeEnum.POPUP,
    redirectURL: '',
    queryParams: '',
    iconClass: `fas fa-${icon}`,
  }));
