/*
 * Bundles the requests that donation projects need besides the usual lists and forms: people and
 * groups to choose from, the limit on coordinators, the order for a gift and the data of its
 * receipt. Most of them pass through the collections of projects and donations. The limit comes
 * from the settings instead, and the receipt is read by its own path.
 */
import { inject, Injectable } from '@angular/core';
import { firstGeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import {
  donateProject,
  type Candidate,
  type DonateProject,
} from '../../../domain/commerce/donations/donate-project.ts';
import { donation, type Donation, type DonationOrder } from '../../../domain/commerce/donations/donation.ts';
import type { GatewayOrder } from '../../../domain/commerce/payment-order.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';

/**
 * Stands in when an enterprise has not set a limit or its settings cannot be read.
 */
const USUAL_LIMIT = firstGeneralSettings.generalConfigOptions.projectsCoordinator;

/** What the pages of donation projects ask beyond lists and forms. */
@Injectable({ providedIn: 'root' })
export class DonateProjectsService {
  readonly #projects = inject(Collections).of(donateProject);
  readonly #donations = inject(Collections).of(donation);
  readonly #rest = inject(AuthService);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);

  get(id: number | string): Promise<DonateProject> {
    return this.#projects.get(id, [], true);
  }

  deleteProject(id: number, seen?: string): Promise<unknown> {
    return this.#projects.remove(id, seen);
  }

  /**
   * Candidates come from the chosen groups, so without a group the answer is empty and no request
   * is made. Groups 4 and 9 are sent as `4,9`.
   */
  async getCoordinators(enterpriseId: number, search: string, groupIds: readonly number[]): Promise<Candidate[]> {
    if (!groupIds.length) return [];
    const query = { 'enterprise.enterprise_id': enterpriseId, search, group_ids: groupIds.join() };
    return this.#projects.special('coordinators', Object.entries(query), true);
  }

  getGroups(search: string, enterpriseId: number, organizerId: number): Promise<{ ID: number; NAME: string }[]> {
    const query = { 'enterprise.enterprise_id': enterpriseId, search, user_profile_id: organizerId };
    return this.#projects.special('groups', Object.entries(query), true);
  }

  /**
   * A failure is logged and answered with the usual limit, so the project form still opens.
   */
  async coordinatorCount(enterpriseId: number): Promise<number> {
    try {
      const { rows } = await this.#configuration.getgeneralsettings(enterpriseId);
      // Uses `??`, so a configured 0 stays 0 and does not turn into the usual limit. `Number` also
      // takes a count stored as text.
      return Number(rows[0]?.configoption_json.generalConfigOptions?.projectsCoordinator ?? USUAL_LIMIT);
    } catch (error) {
      this.#logger.setLoggerError('DonateProjectsService', 'getgeneralsettings', error);
      return USUAL_LIMIT;
    }
  }

  /** Only the reply to an online order is a gateway order. */
  generateCheckSum(order: DonationOrder): Promise<GatewayOrder> {
    return this.#donations.run('generateCheckSum', order);
  }

  /** The donation with what identifies its payment. */
  async projectDonationInvoice(id: number): Promise<Donation> {
    // Asks for the receipt form of one donation, which arrives wrapped in a `receipt` property and
    // is unwrapped here.
    const path = `api/v1/${donation.path}/${id}?type=receipt`;
    return (await this.#rest.read<{ receipt: Donation }>(path, { fresh: true })).receipt;
  }
}
