import { inject } from '@angular/core';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { LoggerService } from '../../core/logger.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Changes, Hook } from './form-context.ts';

/** A `start` that takes values from the record of the form's enterprise. If that can't be read, the form starts empty. */
export const fromEnterprise =
  <T>(take: (enterprise: Enterprise) => Changes<NoInfer<T>>): Hook<Promise<Changes<T>>, T> =>
  async (context) => {
    const logger = inject(LoggerService);
    try {
      return take(await inject(Collections).of(enterprise).get(context.enterprise.enterprise_id));
    } catch (error) {
      logger.setLoggerError('form', 'getEnterprisesViewData', error);
      return {};
    }
  };
