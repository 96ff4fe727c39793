/*
 * Declares the facility records: their form, list, actions and changes of status. The chosen
 * facility type steers much of the form, as it supplies the icon, selects the attributes and
 * decides whether reservation limits appear. A new facility starts from its enterprise, and one
 * made as a part of another also takes over values of that parent, whose id comes from the route
 * that `childOf` builds. The list can be narrowed by the facility types of the menu entry it was
 * opened from.
 */
import { inject } from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import type { FacilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { session } from '../../core/session/session.ts';
import { reasonFields } from '../../framework/field-groups/reason-fields.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import type { Changes, FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { fromEnterprise } from '../../framework/forms/from-enterprise.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { askWhileBooked } from './booked-ahead.ts';
import { contentBlocks, facilityTranslations } from './content-tables.ts';
import { FacilitiesService } from './facilities-service.ts';
import { getFacilityTypeIcons } from './icon-options.ts';
import { Locator } from './locator.ts';
import { mediaFields } from './media-fields.ts';
import { coordinateFields, likeTheEnterprise, placeFields } from './place-fields.ts';
import { closedCells, placeStatus } from './place-status.ts';

type Context = FormContext<Facility>;

const BASE = '/facilities/facilities';

/** A menu entry with facility types lists only those. */
function typesOfEntry({ selectedMenuId, selectedSubMenuId }: Params): QueryPart[] {
  // Route parameters are text while the ids are compared as numbers, hence the conversion. A
  // missing parameter becomes NaN, which equals nothing, so no entry is found and the list stays
  // unfiltered.
  const menu = session.menus.find(({ _id }) => _id === Number(selectedMenuId));
  const types = menu?.submenu.find(({ submenu_id }) => submenu_id === Number(selectedSubMenuId))?.facility_types;
  // Types 3 and 7 give one query part with the value "3,7". An entry without types adds no part at
  // all, since an empty value would still be sent as a condition.
  return types?.length ? [['facilityTypeIds', types.map((type) => type.facility_type_id).join()]] : [];
}

/**
 * Takes the enterprise's first address, whatever its `primary` mark says; if there is none,
 * `likeTheEnterprise` receives undefined.
 */
const ofEnterprise = fromEnterprise<Facility>((one) => likeTheEnterprise(one, one.address?.[0]));

/** A part of another facility starts in that one's branch, and at its address. */
async function newFacility(context: Context): Promise<Changes<Facility>> {
  // Without an id in the route, `Number(null)` is 0, and text that is no number gives NaN; both
  // are falsy and mean that there is no parent.
  const parentId = Number(inject(ActivatedRoute).snapshot.paramMap.get('id'));
  // The two requests run side by side. The service is injected while the array is being built,
  // before the `await`, because the injection context does not last beyond it.
  const [own, parent] = await Promise.all([
    ofEnterprise(context),
    parentId ? inject(FacilitiesService).get(parentId) : undefined,
  ]);
  if (!parent) return own;
  // Later spreads win, so the parent's values replace those from the enterprise. Its address is
  // taken only if the first line is filled; otherwise the spread adds nothing and the enterprise's
  // address remains.
  return {
    ...own,
    ...(parent.address?.address_line1 && { address: parent.address }),
    branch: parent.branch,
    parent_facility: { facility_id: parent._id, facility_name: parent.facility_name },
  };
}

/**
 * The id in the path is what `newFacility` reads to find the parent; the query carries further
 * details of it along. `inject` requires this to be called within an injection context.
 */
const childOf = ({ _id, facility_display_name, parent_facility_hierarchy, facility_code }: Facility) =>
  inject(Router).createUrlTree([BASE, _id, 'child'], {
    queryParams: {
      parentid: _id,
      parentfacilityname: facility_display_name,
      parentfacilityhierarcy: parent_facility_hierarchy,
      facilitycode: facility_code,
    },
  });

/** Whether its type lets people reserve it or hold events there. */
function isBookable({ values, chosen }: Context): boolean {
  // The chosen type is spread last, so it overrides the settings saved with the facility: settings
  // that allow reservations and a type with both uses set to false give false. While no type is
  // available from the options, the saved settings decide.
  const uses = { ...values.settings, ...chosen<Partial<FacilityType>>('facility_type') };
  return !!(uses.is_transactable || uses.is_events_enabled);
}

/**
 * Each reservation limit is shown under the same condition, so they appear and vanish together
 * when the type changes.
 */
const limit = (label: string): KindField<Facility> => ({ label: `FACILITIES.${label}`, when: isBookable });

export const facilities = kind(facility, {
  title: 'COMMON_PAGE_TITLES.FACILITIES',
  recordTitle: 'COMMON_PAGE_TITLES.FACILITY',
  base: BASE,
  paths: { list: `${BASE}/list`, create: `${BASE}/:enterpriseId/create` },
  fields: {
    facility_name: { label: 'FACILITIES.FACILITY_NAME' },
    facility_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    facility_code: { label: 'FACILITIES.FACILITY_CODE', fixed: ['edit'] },
    branch: { label: 'COMMON_PAGE_TITLES.BRANCH', control: 'select', pick: 0 },
    facility_type: {
      label: 'FACILITIES.FACILITY_TYPE',
      pick: 0,
      // A new type brings its own icon and replaces one picked by hand. If the type has none, the
      // field is emptied, so the former type's icon does not linger.
      changed: ({ chosen }) => ({
        facility_icon_file_name: chosen<{ facility_type_icon?: string }>('facility_type')?.facility_type_icon,
      }),
    },
    parent_facility: { label: 'FACILITIES.PARENT_FACILITY' },
    facility_icon_file_name: {
      label: 'FACILITIES.ICON',
      control: 'search',
      options: getFacilityTypeIcons,
      in: ['create', 'edit'],
    },
    ...placeStatus({ in: ['view'] }),
    ...reasonFields<Facility>(),
    notes: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...placeFields<Facility>(coordinateFields),
    ...inSection<Facility>('FACILITIES.RESERVATION_SETTINGS', {
      $notBookable: {
        ...shown('FACILITIES.FACILITY_TYPE', () => 'FACILITIES.NOT_BOOKABLE'),
        // Explains why the limits are absent, and waits until a type is set; before that their
        // absence says nothing about the type.
        when: (context) => !!context.values.facility_type && !isBookable(context),
        in: ['create', 'edit'],
        wide: true,
      },
      'settings.advanced_reservation_window_in_days': limit('DAYS_AHEAD'),
      'settings.max_reservation_window_in_hrs': limit('LONGEST_HOURS'),
      'settings.early_checkin_window_in_mins': limit('EARLY_CHECK_IN'),
      'settings.expiration_grace_period_in_mins': limit('GRACE_PERIOD'),
    }),
    facilityTypeAttributes: {
      ...attributesPart<Facility>('FACILITIES', 'facilityTypeAttributes', 'newFacilityTypeAttributes'),
      // Ties the attributes to the id of the chosen type; before a type is chosen there is no
      // reference.
      reference: ({ values }) => values.facility_type?.facility_type_id,
    },
    ...mediaFields,
    custom_content_blocks: contentBlocks,
    language_translations: facilityTranslations,
  },
  actions: {
    ACTIVATE: {},
    CREATE: { label: 'FACILITIES.ADD_PART', go: childOf, view: true },
    DELETE: { declined: 'reload', view: true },
    EDIT: {},
    INACTIVATE: {},
    LOCATE: {
      when: ({ is_closed }) => !is_closed,
      run: (one) => inject(Locator).locate(one),
      view: true,
      logAs: 'singlelocate',
    },
    VIEW: {},
  },
  list: {
    columns: 'getFacilitiesColumnHeaders',
    track: 'FACILITY_LIST',
    query: ({ menuQuery }) => typesOfEntry(menuQuery),
    links: ['facility_name'],
    cells: {
      // Replaces each separator, not just the first: "A=>B=>C" is shown as "A › B › C". A facility
      // without a hierarchy gives undefined.
      parent_facility_hierarchy: (one) => one.parent_facility_hierarchy?.replaceAll('=>', ' › '),
      ...closedCells,
    },
    lines: ['facility_display_name', ['parent_facility.facility_name', 'facility_code', 'status']],
    picture: ({ facility_image_file_path: folder, facility_image_file_name: name }) => name && `${folder}/${name}`,
  },
  create: { start: newFacility },
  edit: { track: 'FACILITY_EDIT', title: ({ facility_name }) => facility_name },
  view: { track: 'FACILITY_VIEW' },
  status: { statuses: 'FACILITY_STATUSES', reasons: 'REASONS_PLACE', prepare: askWhileBooked(facility) },
});
