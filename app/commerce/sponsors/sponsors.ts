/*
 * Declares how sponsors are listed, created, edited and viewed, and which lookups their change of
 * status uses. Most of the form is put together from shared blocks for the address, contacts,
 * attributes, preferences and reasons, with the sponsor's own fields around them. A new sponsor
 * starts with the preferences of the enterprise. The logo is kept as a folder and a file name in
 * two separate values, which the list joins and the edit request refers back to.
 */
import { type Sponsor, sponsor } from '../../../domain/commerce/sponsor.ts';
import { storedAttributes } from '../../framework/blocks/attributes-part.ts';
import { contactPart, preferencesPart } from '../../framework/blocks/record-parts.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { reasonFields } from '../../framework/field-groups/reason-fields.ts';
import { fromEnterprise } from '../../framework/forms/from-enterprise.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';

/**
 * For fields that are filled in when a sponsor is created and only shown afterwards; leaving out
 * 'edit' keeps them off the edit form.
 */
const SET_ONCE = ['create', 'view'] as const;

export const sponsors = kind(sponsor, {
  title: 'COMMON_PAGE_TITLES.SPONSOR_SPONSORS',
  base: '/sponsorfeatures/sponsors',
  module: 'sponsorfeatures',
  fields: {
    sponsor_name: { label: 'SPONSORS.SPONSOR_NAME', in: SET_ONCE },
    sponsor_short_name: { label: 'ENTERPRISES.SHORT_NAME', in: SET_ONCE },
    sponsor_type: { label: 'COMMON_FIELDS.TYPE', pick: 0, in: SET_ONCE },
    sponsor_sub_type: { label: 'COMMON_FIELDS.SUB_TYPE', pick: 0, in: SET_ONCE },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0, in: SET_ONCE },
    ...reasonFields<Sponsor>(),
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    sponsor_icon_file_path: {
      label: 'SPONSORS.LOGO',
      // The view drops the field if no logo is stored. The forms keep it regardless, as otherwise
      // a sponsor without a logo could never get one.
      when: ({ mode, values }) => mode !== 'view' || !!values.sponsor_icon,
    },
    ...inSection<Sponsor>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      'address.address_label': { label: 'ENTERPRISES.LABEL' },
      ...addressFields<Sponsor>('address'),
    }),
    contact_details: contactPart('sponsors'),
    attributes: { ...storedAttributes('SPONSORS'), in: SET_ONCE },
    preferences: preferencesPart(),
  },
  actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: {} },
  list: {
    columns: 'getSponsorsColumnHeaders',
    links: ['sponsor_name'],
    lines: ['sponsor_name', ['sponsor_type', 'address.city', 'status']],
    // The file name decides: folder 'logos' and name 'a.png' give 'logos/a.png', but without a
    // name the result is that empty value and not a path that ends in a slash.
    picture: ({ sponsor_icon_file_path: folder, sponsor_icon: name }) => name && `${folder}/${name}`,
  },
  create: {
    start: fromEnterprise<Sponsor>(({ preferences }) => ({ preferences })),
  },
  edit: {
    title: ({ sponsor_name }) => sponsor_name,
    // Taken from the record as read, so that the request names the former logo even if the form
    // holds a new one.
    body: ({ record }) => ({ enterprise: record?.enterprise, original_sponsor_icon: record?.sponsor_icon }),
  },
  view: { track: 'ENTERPRISE_VIEW' },
  status: { statuses: 'SPONSOR_STATUSES', reasons: 'REASONS_ENTERPRISE', afterActivation: '/sponsorfeatures' },
});
