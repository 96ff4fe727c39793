import { STAR_ROLES } from '../../../domain/sports/teams/squad-member.ts';
import { Injectable } from '@angular/core';
import { searched } from '../../../domain/admin/config/pick-lists.ts';
import { contactName, getUrlandNameFromObj } from '../../../domain/crm/linked-record.ts';
import { drawPhoneLines } from '../../../domain/records/phone-list-lines.ts';

/** The roles of people who can be members of teams. */

/** How records of several kinds are called, listed and found. */
@Injectable({ providedIn: 'root' })
export class RecordTexts {
  readonly getUrlandNameFromObj = getUrlandNameFromObj;
  readonly getContactName = contactName;
  readonly getListViewData = drawPhoneLines;

  async getStarRoles<T extends { lookup_name: string }>(roles: readonly T[]): Promise<T[]> {
    return roles.filter(({ lookup_name }) => STAR_ROLES.includes(lookup_name));
  }
  async getFilteredTypes<T extends { NAME: string }>(types: readonly T[], search: string): Promise<T[]> {
    return searched(types, ['NAME'], search);
  }
}
