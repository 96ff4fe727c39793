import { inject } from '@angular/core';
import { RedirectCommand, type ResolveFn, Router } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Kind } from './kind.ts';

/** Reads the record of ":parentId" before the page opens, so that every hook has it without waiting. */
export const loadParent: ResolveFn<StoredRecord> = async ({ data, params }) => {
  const { core } = (data['kind'] as Kind<StoredRecord>).parent!;
  const [router, notices, logger] = [inject(Router), inject(UiUtilsService), inject(LoggerService)];
  try {
    return await inject(Collections)
      .of<StoredRecord>(core)
      .get(params['parentId'] as string);
  } catch (error) {
    logger.setLoggerError(core.path, 'getRecordById', error);
    const isGone = [403, 404].includes(parseApiError(error).status);
    notices.displayWarningMessage(isGone ? 'RECORDS.MISSING' : 'RECORDS.FAILED');
    return new RedirectCommand(router.parseUrl(router.navigated ? router.url : '/'));
  }
};
