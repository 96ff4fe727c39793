import type { RecordAction } from '../../../framework/actions/record-action.ts';
import type { PageContext } from '../../../framework/kinds/kind.ts';

const bothRights = <T>({ can }: PageContext<T>) => can('ACTIVATE') && can('INACTIVATE');
const onPhone = <T>(label: string): RecordAction<T> => ({ only: 'sheet', label, right: bothRights });

/** What the lists of pages offer for a row, in the order of the phone's sheet. */
export const rowActions = <T>(): Record<string, RecordAction<T>> => ({
  INACTIVATE: onPhone('COMMON_BUTTONS.BUTTON_DISABLE'),
  EDIT: {},
  ACTIVATE: onPhone('COMMON_BUTTONS.BUTTON_ENABLE'),
  VIEW: {},
  CHECKBOX: { only: 'table' },
});
