/*
 * Declares the two lists shown below a project in its view: members and donations. Both share the
 * project as their parent, but differ in their source. Members are taken from the project already
 * loaded, while donations are records of their own with a receipt to download and a delete action.
 */
import { inject } from '@angular/core';
import {
  donateProject,
  PROJECTS_BASE,
  type DonateProject,
  type ProjectMember,
} from '../../../domain/commerce/donations/donate-project.ts';
import { donation } from '../../../domain/commerce/donations/donation.ts';
import { flag } from '../../../domain/records/fields.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import { core } from '../../../domain/records/record-core.ts';
import { RecordActions } from '../../framework/actions/record-actions.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { moneyText, receiptOf } from './receipt.ts';

/**
 * Common to both lists: their place in the project's view and the key that ties a row to its
 * project. Neither has form fields.
 */
const belowProject = {
  base: `${PROJECTS_BASE}/:parentId/view`,
  parent: under(donateProject, { key: 'donate_project.donate_project_id' }),
  fields: {},
};

/** They come with the project, and have no collection of their own. */
const member = core<ProjectMember>({
  path: donateProject.path,
  page: 'DONATE_PROJECTS',
  display: 'member_name',
  fields: { is_coordinator: flag() },
});

export const projectMembers = kind(member, {
  ...belowProject,
  title: 'GROUPS.MEMBERS',
  list: {
    columns: 'getMembersColumnHeaders',
    // Makes no request of its own, as the members are read from the parent. A project without
    // members gives an empty list.
    fetch: async ({ parent }) => (parent as DonateProject).projectmembers ?? [],
    cells: {
      // A member carries no currency here, so the amount takes that of the project.
      donation_amount: (one, { parent }) =>
        moneyText(one.donation_amount, (parent as DonateProject).currency.lookup_name),
    },
    lines: ['member_name', ['donation_amount', 'is_coordinator']],
    // The picture comes from the nested profile, not from the member itself.
    picture: ({ user_profile }) => pictureOf(user_profile),
  },
});

/**
 * Unlike the members, each donation names its currency itself, so one list can show gifts in
 * several.
 */
export const projectDonations = kind(donation, {
  ...belowProject,
  title: 'MY_PROFILE.DONATIONS',
  actions: {
    DOWNLOAD: { download: receiptOf, logAs: 'projectDonationInvoice' },
    DELETE: {},
    OPEN: { only: 'tap', right: true, run: (row) => inject(RecordActions).openSheet(row) },
  },
  list: {
    columns: 'getDonationsColumnHeaders',
    rowPage: 'donations',
    cells: {
      // Two columns draw on the same person, and both show the full name as text.
      imageName: ({ user_profile }) => fullName(user_profile),
      user_profile: ({ user_profile }) => fullName(user_profile),
      'payment_gateway_details.TXNAMOUNT': (one) => moneyText(one.payment_gateway_details.TXNAMOUNT, one.currency_code),
    },
    lines: ['user_profile', ['payment_gateway_details.TXNAMOUNT', 'payment_gateway_details.TXNDATE']],
    empty: 'DONATE_PROJECTS.NO_DONATIONS',
  },
});
