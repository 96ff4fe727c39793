/*
 * Declares how enterprises are listed, created, edited and viewed, and exports the pieces that the
 * lists of single types reuse. Creating a child spans two pages: the row action stores the
 * parent's short name and navigates with its id in the path, and newEnterprise joins both again as
 * start values. A registration id in the query can add further start values. The body of the
 * create step then turns the form-only kind into the flag that is sent.
 */
import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { isOfPlatform } from '../../../domain/records/actor.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { addressPart } from '../../framework/blocks/record-parts.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { Values } from '../../framework/forms/form-field.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { referralCodes } from './school-actions.ts';
import { registrationAsEnterprise } from './registration-as-enterprise.ts';

const BASE = '/enterprises/enterprises';
/**
 * Added to today's date for the expiry date that a new enterprise starts with.
 */
const TERM_IN_YEARS = 30;

/**
 * Returns a loader instead of a list, so the lookup runs when the options are asked for. That call
 * needs an injection context.
 */
const sortedCodes = (type: LookupType) => async () => {
  const codes = await inject(ConfigurationService).lookupOptions(type);
  // Sorts by lookup name, not by the displayed text. toSorted makes a new array, so the one from
  // the service keeps its order.
  return codes.toSorted((a, b) => a.lookup_name.localeCompare(b.lookup_name));
};

/** The sub-types of a type are the codes of the lookup type that is called like it. */
const subTypes = async ({ values }: FormContext<Enterprise>) => {
  // While no type is chosen there is nothing to look up, and the list is empty.
  const type = values.enterprise_type?.lookup_name;
  return type ? inject(ConfigurationService).lookupOptions(type) : [];
};

/**
 * The order matters: the view text of $kind picks index 0 for a predefined enterprise and index 1
 * for a free one.
 */
const KINDS = ['PREDEFINED_ENTERPRISE', 'FREE_ENTERPRISE'].map((name) => ({ ID: name, NAME: `ENTERPRISES.${name}` }));

/**
 * Everything that needs the injection context is called before the first await has suspended, the
 * call to registrationAsEnterprise included. An await placed earlier would break inject for
 * whatever follows it.
 */
async function newEnterprise(): Promise<Values> {
  const { paramMap, queryParamMap } = inject(ActivatedRoute).snapshot;
  const parent = paramMap.get('id');
  // Cutting the ISO text to its first ten characters drops the time, so the date is midnight UTC
  // of the current UTC day.
  const expiry = new Date(new Date().toISOString().slice(0, 10));
  // The UTC setters avoid shifts by the local time zone: 2025-03-10 becomes
  // 2055-03-10T00:00:00.000Z. A 29 February rolls over to 1 March when the target year has no such
  // day, as from 2024 to 2054.
  expiry.setUTCFullYear(expiry.getUTCFullYear() + TERM_IN_YEARS);
  // Later spreads win, so values from the registration replace the defaults above them. Without an
  // id in the path, parent is null and spreading it adds nothing.
  return {
    $kind: 'FREE_ENTERPRISE',
    expiry_date: expiry.toISOString(),
    ...(parent && {
      parent_enterprise_id: { _id: Number(parent), short_name: stored(storageKeysEnum.PARENT_ENTERPRISE_NAME) },
    }),
    ...(await registrationAsEnterprise(queryParamMap.get('enterpriseRegId'))),
  };
}

/** Opens the form for a new enterprise below the one of the row. */
export const createChild: RecordAction<Enterprise> = {
  // Offered just on rows whose enterprise allows children.
  when: (row) => row.allow_child_enterprises,
  sheet: { label: 'ENTERPRISES.CREATE_CHILD' },
  run: (row) => {
    // The path carries only the id, so the name travels through local storage. It must be stored
    // before navigating, because newEnterprise reads it for the locked parent field.
    LocalStorageUtils.storeValue(storageKeysEnum.PARENT_ENTERPRISE_NAME, row.short_name);
    return inject(Router).navigate([`${BASE}/create/${row._id}/child`]);
  },
};

/** The platform makes any enterprise, an enterprise's administrators those below it. */
export const mayCreate = (context: PageContext<Enterprise>) =>
  isOfPlatform(context)
    ? context.can(['ENTERPRISES', 'CREATE'])
    : context.route.snapshot.paramMap.has('id') && context.can(['ENTERPRISES', 'CHILD_CREATE']);

/** How every list of enterprises shows them; countries are named in the person's language. */
export const enterpriseRows = {
  cells: {
    'address.country': (row: Enterprise) =>
      inject(LookupNames).lookupLanguageTranslations(valueAt(row, 'address.country_id') as number) || undefined,
  },
  lines: ['short_name', ['enterprise_name', 'enterprise_type'], ['address.city', 'address.state', 'address.country']],
  // An enterprise without an icon name gives that empty value instead of a path; otherwise folder
  // and name are joined, such as "icons" and "a.png" to "icons/a.png".
  picture: ({ enterprise_icon_file_path: folder, enterprise_icon: name }: Enterprise) => name && `${folder}/${name}`,
} as const;

/**
 * Fields with `in` are limited to the named pages. Status, category, type and expiry date are
 * therefore on the create and view pages but not on the edit page, where the two names are fixed.
 */
export const enterprises = kind(enterprise, {
  title: 'COMMON_PAGE_TITLES.ENTERPRISES',
  recordTitle: 'COMMON_PAGE_TITLES.ENTERPRISE',
  base: BASE,
  fields: {
    enterprise_name: { label: 'ENTERPRISES.ENTERPRISE_NAME', fixed: ['edit'] },
    short_name: { label: 'ENTERPRISES.ENTERPRISE_SHORTNAME', fixed: ['edit'] },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME', in: ['create', 'view'] },
    'parent_enterprise_id.short_name': {
      label: 'COMMON_FIELDS.PARENT_ENTERPRISE',
      locked: true,
      // Leaves the field out for an enterprise without a parent. On the create page it appears
      // when the path named one.
      when: ({ values }) => !!values.parent_enterprise_id,
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    website_URL: { label: 'COMMON_FIELDS.WEBSITE' },
    email: { label: 'COMMON_FIELDS.EMAIL' },
    status: {
      label: 'COMMON_FIELDS.STATUS',
      options: sortedCodes('ENTERPRISE_STATUSES'),
      pick: 0,
      required: true,
      in: ['create', 'view'],
    },
    enterprise_category: {
      label: 'ENTERPRISES.CATEGORY',
      options: sortedCodes('ENTERPRISE_CATEGORIES'),
      pick: 0,
      in: ['create', 'view'],
    },
    enterprise_type: { label: 'COMMON_FIELDS.TYPE', pick: 0, clears: ['enterprise_sub_type'], in: ['create', 'view'] },
    enterprise_sub_type: {
      label: 'ENTERPRISES.SUB_TYPE',
      control: 'select',
      options: subTypes,
      dependsOn: ['enterprise_type'],
      pick: 0,
      in: ['create', 'view'],
    },
    apk_types: { label: 'ENTERPRISES.APP_TYPES' },
    expiry_date: { label: 'ENTERPRISES.EXPIRY_DATE', in: ['create', 'view'] },
    $kind: {
      label: 'ENTERPRISES.KIND',
      control: 'radio',
      options: KINDS,
      in: ['create', 'view'],
      view: { text: ({ values }) => KINDS[values.is_predefined ? 0 : 1]!.NAME },
    },
    allow_child_enterprises: { label: 'COMMON_FIELDS.CHILD_ENTERPRISE' },
    reason_activate: {
      label: 'COMMON_FIELDS.REASON_ACTIVATE',
      in: ['edit', 'view'],
      locked: true,
      // Shown only once a reason has been recorded; the same goes for the reason for inactivating.
      when: ({ values }) => !!values.reason_activate,
    },
    reason_inactivate: {
      label: 'COMMON_FIELDS.REASON_INACTIVATE',
      in: ['edit', 'view'],
      locked: true,
      when: ({ values }) => !!values.reason_inactivate,
    },
    enterprise_icon_file_path: { label: 'ENTERPRISES.PICTURE', in: ['create', 'edit'] },
    enterprise_background_image_path: { label: 'ENTERPRISES.BACKGROUND', in: ['edit'], frame: 'free' },
    ...inSection<Enterprise>('ENTERPRISES.CONTACT', {
      'contact_details.contact_type': { label: 'COMMON_ADDRESS_BLOCK.CONTACT_TYPE', pick: 0 },
      'contact_details.fname': { label: 'COMMON_FIELDS.FIRST_NAME' },
      'contact_details.lname': { label: 'COMMON_FIELDS.LAST_NAME' },
      'contact_details.email': { label: 'COMMON_FIELDS.EMAIL' },
      ...phoneFields<Enterprise>('contact_details'),
      'contact_details.phone_extn': { label: 'COMMON_FIELDS.EXTENSION' },
    }),
    address: addressPart(),
    preferences: {
      title: 'ENTERPRISES.PREFERENCES',
      in: ['create', 'edit'],
      // The dynamic import loads the preferences component when the part is first needed, not
      // together with this declaration.
      part: () => import('../../framework/blocks/preferences.component.ts').then((file) => file.PreferencesComponent),
    },
    attributes: attributesPart('ENTERPRISES', 'enterpriseAttributes', 'newEnterpriseAttributes'),
  },
  actions: {
    ACTIVATE: {},
    EDIT: {},
    INACTIVATE: {},
    VIEW: {},
    CHILD_CREATE: createChild,
    REFERRAL_CODES: referralCodes,
  },
  list: {
    columns: 'getenterprisesColumnHeaders',
    create: mayCreate,
    track: 'ENTERPRISE_LIST',
    tiles: true,
    allEnterprises: true,
    ...enterpriseRows,
  },
  create: {
    track: 'ENTERPRISE_CREATE',
    start: newEnterprise,
    // $kind becomes the boolean is_predefined: PREDEFINED_ENTERPRISE gives true, FREE_ENTERPRISE
    // false. The parent is passed on as the whole object with its id, since the form has a field
    // just for its short name. registration_id has no field here at all, so it is named
    // explicitly.
    body: ({ values: { $kind, parent_enterprise_id, registration_id } }) => ({
      is_predefined: $kind === 'PREDEFINED_ENTERPRISE',
      parent_enterprise_id,
      registration_id,
    }),
  },
  edit: { track: 'ENTERPRISE_EDIT' },
  view: { track: 'ENTERPRISE_VIEW' },
  status: { statuses: 'ENTERPRISE_STATUSES', reasons: 'REASONS_ENTERPRISE' },
});
