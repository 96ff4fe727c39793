import { inject } from '@angular/core';
import { type ActivatedRouteSnapshot, RedirectCommand, type ResolveFn, Router } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Kind } from './kind.ts';

const kindAt = ({ data }: ActivatedRouteSnapshot) => data['kind'] as Kind<StoredRecord>;

/** Reads the record of ":parentId" before the page opens, so that every hook has it without waiting. */
export const parentLoader =
  (read: (route: ActivatedRouteSnapshot) => Promise<StoredRecord>): ResolveFn<StoredRecord> =>
  async (route) => {
    const { core } = kindAt(route).parent ?? kindAt(route);
    const [router, notices, logger] = [inject(Router), inject(UiUtilsService), inject(LoggerService)];
    try {
      return await read(route);
    } catch (error) {
      logger.setLoggerError(core.path, 'getRecordById', error);
      const isGone = [403, 404].includes(parseApiError(error).status);
      notices.displayWarningMessage(isGone ? 'RECORDS.MISSING' : 'RECORDS.FAILED');
      return new RedirectCommand(router.parseUrl(router.navigated ? router.url : '/'));
    }
  };

export const loadParent = parentLoader((route) =>
  inject(Collections)
    .of<StoredRecord>(kindAt(route).parent!.core)
    .get(route.params['parentId'] as string),
);
