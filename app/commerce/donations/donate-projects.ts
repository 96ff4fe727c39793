/*
 * Declares donation projects for the framework: their fields, actions, list, pages and change of
 * status. In the form, groups, organizer and coordinators hang together: groups supply the
 * candidates for both roles, a new choice of groups clears the organizer, and a new organizer
 * clears the coordinators and brings an address. Values whose names start with `$`, such as the
 * limit and the enterprise's address, are put in at the start of a form and read by later checks
 * and changes. Two further mounts reuse the declaration with other tabs or another track name for
 * the view.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import type { AddressEntry } from '../../../domain/admin/tenants/enterprise.ts';
import {
  donateProject,
  mayAppoint,
  PROJECTS_BASE,
  type Candidate,
  type DonateProject,
} from '../../../domain/commerce/donations/donate-project.ts';
import { later } from '../../../domain/dates/date-text.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { amountText } from '../../core/amounts.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { currencies, defaultCurrency } from '../../framework/field-groups/currency-options.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import { broughtValues } from '../../framework/forms/brought-values.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField, KindLayout } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { fromEnterprise } from '../../framework/forms/from-enterprise.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { listBlock } from '../../framework/lists/list-block.ts';
import { PaymentGateway } from '../payments/payment-gateway.ts';
import { DonateProjectsService } from './donate-projects-service.ts';
import { projectDonations, projectMembers } from './project-lists.ts';
import { moneyText } from './receipt.ts';

type Context = FormContext<DonateProject>;

/**
 * Months between today and the target date proposed for a new project, so 10 January proposes 10
 * March.
 */
const FIRST_MONTHS = 2;

/** The first address, if it is the primary one. */
const primaryOf = ([first]: readonly AddressEntry[] = []) => (first?.primary ? first : undefined);

/** All its fields, also those that are empty, so that nothing of a former address stays. */
function addressFrom(entry: Partial<AddressEntry> = {}): Pick<DonateProject, 'address'> {
  // Copies just these properties, leaving out others such as `primary`. The phone is reduced to
  // its digits: `(555) 010-77` becomes `55501077`.
  const { address_line1, address_line2, country, state, city, ZIP, email, phone_country_code, phone } = entry;
  return {
    address: {
      address_line1,
      address_line2,
      country,
      state,
      city,
      ZIP,
      email,
      phone_country_code,
      phone: phone?.replace(/\D/g, ''),
    },
  };
}

/**
 * Puts the limit among the form's values, where `withinLimit` finds it. Both the create and the
 * edit form start with it.
 */
const coordinatorLimit = async ({ enterprise }: Context) => ({
  $coordinatorCount: await inject(DonateProjectsService).coordinatorCount(enterprise.enterprise_id),
});

/**
 * Collects the defaults of a new project: the enterprise's primary address, the current user as
 * organizer, and dates from today on.
 */
async function newProject(context: Context) {
  const today = inject(DatesService).today();
  const { f_name = '', l_name = '' } = session.user ?? {};
  // Both loads start before the first pause, because `inject()` works only until then. They do not
  // depend on each other, so they run side by side.
  const [address, limit] = await Promise.all([
    fromEnterprise<DonateProject>((enterprise) => addressFrom(primaryOf(enterprise.address)))(context),
    coordinatorLimit(context),
  ]);
  // The address goes in twice: as the form's own, which the person or a new organizer may change,
  // and as a copy under `$enterpriseAddress` to fall back on.
  return {
    ...address,
    $enterpriseAddress: address,
    ...limit,
    organizer: { user_profile_id: context.me, f_name, l_name },
    target_amount: '0.00',
    currency: defaultCurrency(),
    start_date: today,
    target_date: later(new Date(today), FIRST_MONTHS, 'month').toISOString(),
  };
}

/**
 * Lets one search function serve a field twice: for typed text, and with an empty search for the
 * options offered at first.
 */
const searched = (find: NonNullable<KindField<DonateProject>['find']>) => ({
  find,
  options: (context: Context) => find('', context),
});

/**
 * Shared by the organizer and the coordinators. Groups not chosen yet count as an empty list, for
 * which the service returns nobody.
 */
const candidates = (search: string, { values, enterprise }: Context) =>
  inject(DonateProjectsService).getCoordinators(
    enterprise.enterprise_id,
    search,
    (values.groups ?? []).map(({ group_id }) => group_id),
  );

/** Choosing groups empties the organizer, and the groups on offer must outlast that. */
const getGroupsList = (search: string, { values, enterprise, me }: Context) =>
  inject(DonateProjectsService).getGroups(search, enterprise.enterprise_id, values.organizer?.user_profile_id ?? me);

/**
 * Filtered here after the reply, so the list can come out shorter than what the server found, or
 * empty.
 */
async function getOrganizerList(search: string, context: Context) {
  return (await candidates(search, context)).filter(({ ID }) => mayAppoint(ID, session));
}

/**
 * Leaves out the organizer, who cannot be chosen as a coordinator of the same project as well.
 */
const getCoordinatorsList = async (search: string, context: Context) =>
  (await candidates(search, context)).filter(({ ID }) => ID !== context.values.organizer?.user_profile_id);

/**
 * Keeps the number of coordinators within the limit, but tolerates a saved project that already
 * exceeds it. With a limit of 2 and A, B and C saved, keeping all three passes, and so does
 * removing one. Replacing C by D is refused, because three are chosen and D is new.
 */
function withinLimit({ values, record }: Context): string | undefined {
  const count = Number(values['$coordinatorCount']);
  // A new project has no record, so nobody is known and the limit applies strictly.
  const isKnown = ({ user_profile_id }: NamedPerson) =>
    record?.coordinators?.some((one) => one.user_profile_id === user_profile_id);
  // An emptied field counts as nobody chosen, which is within the limit.
  const chosen = values.coordinators ?? [];
  return chosen.length > count && !chosen.every(isKnown)
    ? (inject(TranslateService).instant('PEOPLE.TOO_MANY_COORDINATORS', { count }) as string)
    : undefined;
}

/** The view leaves out those that are empty, so that the members and the donations come soon. */
const whereFilled = (fields: KindLayout<DonateProject>): KindLayout<DonateProject> =>
  Object.fromEntries(
    Object.entries(fields).map(([name, field]) => [
      name,
      { ...field, when: ({ mode, values }: Context) => mode !== 'view' || !!valueAt(values, name) },
    ]),
  ) as KindLayout<DonateProject>;

/**
 * Address of a page below one project: project 7 with `pay` gives `7/pay` under the base.
 */
const pageOf = ({ _id }: DonateProject, name: string) => `${PROJECTS_BASE}/${_id}/${name}`;
/**
 * Makes an action's `go` for the named page. The menu's query parameters are carried along, so the
 * opened page keeps them.
 */
const open =
  (name: string) =>
  (project: DonateProject, { menuQuery }: PageContext<DonateProject>) =>
    inject(Router).createUrlTree([pageOf(project, name)], { queryParams: menuQuery });

/**
 * Used twice: the main list shows these tabs in a phone window, `myProjects` without that
 * condition.
 */
const TABS = [
  { label: 'COMMON_PAGE_TITLES.DONATE_PROJECTS', name: 'MINE' },
  { label: 'POSTS.OTHERS', name: 'OTHERS' },
];
/**
 * A function, since `inject()` cannot run while the module loads, and so that the window is judged
 * when asked.
 */
const onPhone = () => inject(Screen).phoneWindow();

export const donateProjects = kind(donateProject, {
  title: 'COMMON_PAGE_TITLES.DONATE_PROJECTS',
  recordTitle: 'COMMON_PAGE_TITLES.DONATE_PROJECT',
  base: PROJECTS_BASE,
  paths: { list: `${PROJECTS_BASE}/projects-list`, create: `${PROJECTS_BASE}/:enterpriseId/create` },
  fields: {
    $progress: {
      in: ['view'],
      // Loaded on demand, so the component's code is fetched when a view needs it.
      block: () => import('./project-progress.component.ts').then((file) => file.ProjectProgressComponent),
    },
    donate_project_name: { label: 'DONATE_PROJECTS.PROJECT_NAME' },
    purpose: { label: 'EVENTS.PURPOSE' },
    ...whereFilled({ description: { label: 'COMMON_FIELDS.DESCRIPTION' } }),
    donate_project_type: { label: 'COMMON_FIELDS.TYPE', pick: 0 },
    donate_project_status: { label: 'COMMON_FIELDS.STATUS', pick: 0, in: ['create', 'view'] },
    ...whereFilled({
      reason_activate: { label: 'COMMON_FIELDS.REASON_ACTIVATE', in: ['view'] },
      reason_inactivate: { label: 'COMMON_FIELDS.REASON_INACTIVATE', in: ['view'] },
    }),
    groups: {
      label: 'COMMON_PAGE_TITLES.GROUPS',
      ...searched(getGroupsList),
      dependsOn: ['organizer'],
      clears: ['organizer'],
    },
    organizer: {
      label: 'COMMON_FIELDS.ORGANIZER',
      ...searched(getOrganizerList),
      dependsOn: ['groups'],
      clears: ['coordinators'],
      // Offers the new organizer's primary address, or the fallback if there is none. `own` is
      // undefined when no organizer is chosen or their first address is not the primary one.
      changed(context) {
        const own = primaryOf(context.chosen<Candidate>('organizer')?.address);
        // The order matters: an address with all fields empty comes first, and the enterprise's
        // replaces it if the form has one. The edit form starts without `$enterpriseAddress`, so
        // there the fallback stays empty.
        const otherwise = { ...addressFrom(), ...(context.values['$enterpriseAddress'] as Partial<DonateProject>) };
        return broughtValues(context, own && addressFrom(own), otherwise);
      },
    },
    coordinators: {
      label: 'GROUPS.COORDINATORS',
      ...searched(getCoordinatorsList),
      dependsOn: ['groups', 'organizer'],
      check: withinLimit,
      checksAtOnce: true,
    },
    target_amount: { label: 'DONATE_PROJECTS.TARGET_AMOUNT', in: ['create'] },
    currency: { label: 'COMMON_FIELDS.CURRENCY', in: ['create'], control: 'search', options: currencies },
    start_date: { label: 'COMMON_FIELDS.START_DATE', in: ['create', 'view'] },
    target_date: {
      label: 'DONATE_PROJECTS.TARGET_DATE',
      in: ['create', 'view'],
      // Follows the start date in the form, so moving the start moves the earliest possible target
      // too.
      min: ({ values }) => values.start_date,
    },
    ...inSection<DonateProject>(
      'DONATE_PROJECTS.BANK_DETAILS',
      whereFilled({
        'bank_details.account_number': { label: 'PAYMENT_SETTINGS.ACCOUNT_NUMBER' },
        'bank_details.bank_name': { label: 'BANK_DETAILS.BANK_NAME' },
        'bank_details.ifsc_code': { label: 'BANK_DETAILS.IFSC_CODE' },
      }),
    ),
    ...inSection<DonateProject>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      $readers: { ...shown('FORMS.READERS', () => 'DONATE_PROJECTS.READERS'), in: ['create', 'edit'], wide: true },
    }),
    ...inSection<DonateProject>(
      'COMMON_BLOCK_TITLES.ADDRESS_DETAILS',
      whereFilled({
        ...addressFields<DonateProject>('address'),
        'address.email': { label: 'COMMON_FIELDS.EMAIL' },
        ...phoneFields<DonateProject>('address'),
      }),
    ),
    attributes: attributesPart('DONATE_PROJECTS', 'projectAttributes', 'newProjectAttributes'),
    $members: listBlock(projectMembers, { inputs: { toolbar: false } }),
    $donations: listBlock(projectDonations, { inputs: { toolbar: false } }),
  },
  actions: {
    DONATE: { go: open('view'), view: { primary: true, go: (project) => pageOf(project, 'pay') } },
    VIEW: { go: (project, context) => open(onPhone() ? 'mobileview' : 'view')(project, context) },
    EDIT: {},
    // The two addresses name the state that the project is in.
    ACTIVATE: { go: (project) => pageOf(project, 'inactive') },
    INACTIVATE: { go: (project) => pageOf(project, 'active') },
    DELETE: {
      logAs: 'deleteProject',
      // Hands on `seen`, the state of the project that the person had before them, along with the
      // id. The view has its own version below.
      send: ({ _id }, _context, _answers, seen) => inject(DonateProjectsService).deleteProject(_id, seen),
      view: {
        after: 'stay',
        // In the view the deleted project's own page is open, so this version also has to move on
        // to the list. Hence `stay`: the navigation happens here.
        async send({ _id }, { pathTo }, _answers, seen) {
          // Taken before the `await`, after which `inject()` would no longer work.
          const router = inject(Router);
          await inject(DonateProjectsService).deleteProject(_id, seen);
          // Replaces the entry in the browser's history, so that going back does not lead to the
          // deleted project. It runs after the deletion has succeeded; a failure leaves the person
          // on the page.
          await router.navigateByUrl(pathTo('list'), { replaceUrl: true });
        },
      },
    },
  },
  list: {
    columns: 'getProjectsColumnHeaders',
    track: 'PROJECT_LIST',
    rowPage: 'projects',
    cells: {
      // Amounts are followed by the name of the project's own currency.
      target_amount: ({ target_amount, currency }) => moneyText(target_amount, currency.lookup_name),
      // Shows collected and target together, as in `500 / 2000 USD`. The currency is named once,
      // since both amounts share it.
      amount_donated: ({ amount_donated, target_amount, currency }) =>
        `${amountText(amount_donated)} / ${moneyText(target_amount, currency.lookup_name)}`,
    },
    lines: ['donate_project_name', 'amount_donated', ['donate_project_type', 'donate_project_status', 'target_date']],
    links: ['donate_project_name'],
    tiles: true,
    tabs: TABS.map((tab) => ({ ...tab, when: onPhone })),
    empty: 'DONATE_PROJECTS.NO_PROJECTS',
  },
  create: { track: 'PROJECT_CREATE', start: newProject },
  edit: { track: 'PROJECT_EDIT', title: (project) => project.donate_project_name, start: coordinatorLimit },
  view: { track: 'PROJECT_VIEW', opened: () => void inject(PaymentGateway).result() },
  status: {
    statuses: 'DONATE_PROJECT_STATUSES',
    reasons: 'REASONS_DONATE_PROJECT',
    pickFirst: true,
    // Renames the chosen status to the project's own field and passes the rest, such as the
    // reason, on unchanged.
    body: ({ status, ...reason }) => ({ donate_project_status: status, ...reason }),
  },
});

/**
 * Both variants keep the base and the paths, so their links lead to the same pages as the main
 * mount.
 */
const { base, paths } = donateProjects;
/**
 * Has the tabs at all window sizes, in place of those limited to phones.
 */
export const myProjects = mount(donateProjects, { base, paths, list: { tabs: TABS } });
/**
 * Differs from the main mount in the name under which its view is tracked.
 */
export const projectOnPhone = mount(donateProjects, { base, paths, view: { track: 'PROJECT_MOBILE_VIEW' } });
