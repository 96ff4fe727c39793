import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { stateCell } from '../../framework/table/record-state.ts';

const closedCell = ({ closed_with }: Facility) =>
  closed_with ? stateCell(inject(TranslateService).instant('FACILITIES.CLOSED') as string, 'CLOSED') : undefined;

/** In lists, what lies in something closed is closed too, whatever its own status. */
export const closedCells = { status: closedCell, 'status.lookup_name': closedCell };

/** The status as the place's page shows it, with what it is closed with. */
export const placeStatus = (own: Partial<KindField<Facility>> = {}) =>
  ({
    status: {
      label: 'COMMON_FIELDS.STATUS',
      ...own,
      when: ({ mode, record }) => mode !== 'view' || !record?.closed_with,
    },
    $closedWith: {
      ...shown<Facility>('COMMON_FIELDS.STATUS', ({ record }) => {
        const name = record?.closed_with;
        return inject(TranslateService).instant('FACILITIES.CLOSED_WITH', { name }) as string;
      }),
      in: ['view'],
      when: ({ record }) => !!record?.closed_with,
    },
  }) satisfies Record<string, KindField<Facility>>;
