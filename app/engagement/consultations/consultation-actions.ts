import { type Consultation, isOver } from '../../../domain/engagement/consultations/consultation.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { PageContext } from '../../framework/kinds/kind.ts';

const TOASTS = 'COMMON_TOAST_MESSAGES';

/** A record's page is left for the list; a list reads again. */
export const toList = (_record: unknown, { route }: Pick<PageContext<unknown>, 'route'>) =>
  route.snapshot.data['mode'] === 'view' ? 'list' : 'reload';

/** The actions that surveys and polls share; `answers` counts what a record has been answered. */
export const consultationActions = <T extends Consultation>(answers: (one: T) => number | undefined) =>
  ({
    // While it is switched off, only the list offers it.
    edit: { view: { when: ({ is_enabled }) => is_enabled } },
    enable: {
      label: ({ is_enabled }) => `CONSULTATIONS.${is_enabled ? 'DISABLE' : 'ENABLE'}`,
      right: 'EDIT',
      appliesTo: (one, { now }) => !isOver(one, now),
      send: ({ is_enabled, enterprise }) => ({ is_enabled: !is_enabled, enterprise }),
      toast: ({ is_enabled }) => `${TOASTS}.TOAST_RECORD_IS_${is_enabled ? 'DISABLED' : 'ENABLED'}`,
      after: toList,
      logAs: 'enableRecord',
    },
    extend: { action: 'extend', go: (one, { pathTo }) => pathTo('extend', one), view: true },
    cancel: {
      label: 'CONSULTATIONS.CALL_OFF',
      confirm: 'COMMON_VALIDATION_MESSAGES.VALID_DO_YOU_WANT_TO_TO_CANCEL_RECORD',
      declined: 'reload',
      action: 'cancel',
      send: () => ({ is_canceled: true }),
      toast: `${TOASTS}.TOAST_SUCCESS_CANCEL`,
      logAs: 'cancelRecord',
      view: { declined: undefined },
    },
    remove: {
      confirm: (one) => (answers(one) ? 'CONSULTATIONS.CONFIRM_DELETE' : `${TOASTS}.TOAST_CONFIRMATION_RECORD_DELETE`),
      declined: 'reload',
      after: toList,
      view: { declined: undefined },
    },
  }) satisfies Record<string, RecordAction<T>>;
