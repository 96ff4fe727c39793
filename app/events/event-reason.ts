import { enterpriseLookups } from '../framework/field-groups/field-group.ts';
import type { FormField } from '../framework/forms/form-field.ts';

/** Why an event is cancelled or extended. */
export const eventReason = (name: string, label: string): FormField => ({
  name,
  label,
  control: 'search',
  required: true,
  options: enterpriseLookups('REASONS_EVENT_CANCEL'),
});
