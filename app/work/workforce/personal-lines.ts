import { closedBy, type DatedLine } from '../../../domain/work/workforce/dated-lines.ts';
import type {
  PublicProfile,
  RelationshipProfile,
  WorkResource,
  WorkResourceAddress,
} from '../../../domain/work/workforce/work-resource.ts';
import { addressFields, statesOf } from '../../framework/field-groups/address-fields.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { type LinesDeclaration, lineTable } from '../../framework/lines/lines-declaration.ts';
import { today } from './today.ts';

type LineFields<L> = LinesDeclaration<L>['fields'];

/** The dates of a line, and who changed it last. */
export function datedFields<L extends DatedLine>(
  start: Partial<KindField<DatedLine>> = {},
  end: Partial<KindField<DatedLine>> = {},
): LineFields<L> {
  const isStored = ({ values }: FormContext<DatedLine>) => !!values.last_updatedAt;
  const fields: LineFields<DatedLine> = {
    effective_start_date: { label: 'COMMON_FIELDS.START_DATE', ...start },
    effective_end_date: { label: 'COMMON_FIELDS.END_DATE', checksAtOnce: true, ...end },
    last_updated_by: {
      label: 'WORK_EMPLOYEE.UPDATED_BY',
      control: 'shown',
      when: isStored,
      view: { text: ({ values: { last_updated_by: by } }) => (by ? `${by.l_name}, ${by.f_name}` : '') },
    },
    last_updatedAt: { label: 'WORK_EMPLOYEE.UPDATED_ON', control: 'shown', when: isStored, view: { format: 'date' } },
  };
  return fields as LineFields<L>;
}

const openEnded = {
  start: () => ({ effective_start_date: today(), effective_end_date: '' }),
  onAdd: <L extends DatedLine>(others: readonly L[], added: L) => closedBy(others, added, today()),
};

/** In a line's hooks `parent` is the work resource, which has no id while it is being created. */
const isOfStored = ({ parent }: Pick<FormContext, 'parent'>) => parent?._id !== undefined;
const onceStored = { when: isOfStored };

export const addressLines = lineTable<WorkResourceAddress, WorkResource>({
  label: 'COMMON_BLOCK_TITLES.ADDRESS_DETAILS',
  name: 'COMMON_ADDRESS_BLOCK.ADDRESS',
  ...openEnded,
  fields: {
    address_type: { label: 'COMMON_ADDRESS_BLOCK.ADDRESS_TYPE' },
    ...(addressFields<WorkResourceAddress>('', {
      fields: {
        country: { changed: async ({ values }) => ({ $hasStates: (await statesOf(values.country)).length > 0 }) },
        state: {
          // Until the country changes, a stored address needs one if it has one.
          required: ({ values, record }) => !!(values['$hasStates'] ?? record?.state),
          view: { text: ({ values }) => values.state?.state_name },
        },
      },
    }) as LineFields<WorkResourceAddress>),
    ...(phoneFields<WorkResourceAddress>('', {
      code: 'mobile_country_code',
      number: 'mobile_number',
      fields: {
        mobile_country_code: onceStored,
        mobile_number: { ...onceStored, label: 'WORK_EMPLOYEE.MOBILE_NUMBER' },
      },
    }) as LineFields<WorkResourceAddress>),
    phone_number: { label: 'COMMON_FIELDS.PHONE_NUMBER', ...onceStored },
    email: { label: 'COMMON_FIELDS.EMAIL', ...onceStored },
    ...datedFields<WorkResourceAddress>(),
  },
  columns: ['address_type', 'address_line1', 'city', 'state', 'country', 'effective_start_date', 'effective_end_date'],
  phone: ['address_type', 'address_line1', 'city'],
  ids: { VIEW: { dialog: 'viewAddressModal' } },
});

const fixedWhileCreating = (context: FormContext<RelationshipProfile>) =>
  context.mode === 'edit' && !isOfStored(context);

export const relationshipLines = lineTable<RelationshipProfile, WorkResource>({
  label: 'WORK_RELATION_PROFILE.LINES',
  name: 'WORK_RELATION_PROFILE.LINE',
  fields: {
    relation_type: { label: 'WORK_RELATION_PROFILE.WORK_RELATION_TYPE', locked: fixedWhileCreating },
    relation_name: { label: 'WORK_RELATION_PROFILE.WORK_RELATION_NAME', locked: fixedWhileCreating },
    date_of_birth: { label: 'COMMON_FIELDS.DOB', max: () => new Date() },
  },
  ids: { VIEW: { dialog: 'viewRelationModal' } },
});

const NUMBERS = ['ssn_tin_pan_number', 'driver_license_number', 'pf_uan_number', 'aadhar_number'] as const;

export const identityLines = lineTable<PublicProfile, WorkResource>({
  label: 'PUBLIC_PROFILE.LINES',
  name: 'PUBLIC_PROFILE.LINE',
  ...openEnded,
  fields: {
    ssn_tin_pan_number: { label: 'PUBLIC_PROFILE.SS_TIN_PAN_NUMBER' },
    driver_license_number: { label: 'PUBLIC_PROFILE.WORK_DRIVING_LICENSE_NUMBER' },
    pf_uan_number: { label: 'PUBLIC_PROFILE.WORK_PF_UAN_NUMBER' },
    aadhar_number: { label: 'NEW_VARIABLES.AADHAR_NUMBER', fixed: ['edit'] },
    ...datedFields<PublicProfile>({ fixed: ['edit'] }),
  },
  columns: [...NUMBERS, 'effective_start_date', 'effective_end_date'],
  phone: NUMBERS,
  ids: { VIEW: { dialog: 'viewPublicProfileModal' } },
});
