import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import type { Direction } from '../../framework/actions/presets.ts';

/** What is booked stays booked, so whoever closes a place is told first. */
export const askWhileBooked =
  ({ path }: AnyCore) =>
  async ({ _id }: StoredRecord, direction: Direction): Promise<object | undefined> => {
    if (direction === 'ACTIVATE') return {};
    const [dialogs, texts, rest] = [inject(Dialogs), inject(TranslateService), inject(AuthService)];
    const { count } = await rest.read<{ count: number }>(`api/v1/${path}/${_id}?type=ahead`, { fresh: true });
    const text = texts.instant('FACILITIES.STILL_BOOKED', { count }) as string;
    return !count || (await dialogs.confirm({ text, yes: 'COMMON_BUTTONS.BUTTON_INACTIVATE' })) ? {} : undefined;
  };
