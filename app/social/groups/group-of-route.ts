import { inject, resource, type Signal } from '@angular/core';
import { LoggerService } from '../../core/logger.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { GroupsService } from './groups-service.ts';

/** Reads the group that a page's address names. */
export function groupOfRoute(id: Signal<string>, logAs: string) {
  const [groups, logger, titles] = [inject(GroupsService), inject(LoggerService), inject(TextForms)];
  return resource({
    params: id,
    async loader({ params }) {
      try {
        const found = await groups.get(params);
        titles.setCurrentPageTitle(found.group_name, params);
        return found;
      } catch (error) {
        logger.setLoggerError(logAs, 'getRecordById', error);
        throw error;
      }
    },
  });
}
