/*
 * Carries the requests for appraisals and for the project leaders' parts, which live in two
 * collections. Reads are narrowed to the record's enterprise, and a confirmation sends `updatedAt`
 * along with the body. Failures of the reads, saves and confirmations go to the caller; only the
 * report download deals with its own.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Level } from '../../../domain/work/appraisals/appraisal-template.ts';
import {
  type AppraisalElementRating,
  appraisalPart,
  type WorkAppraisal,
  workAppraisal,
  type WorkAppraisalPL,
} from '../../../domain/work/appraisals/appraisal.ts';
import { LoggerService } from '../../core/logger.ts';
import { Spreadsheets, WORKBOOK } from '../../core/records/spreadsheets.ts';
import { Collections } from '../../core/rest/collections.ts';
import { inOwnLanguage } from '../../core/rest/in-own-language.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { saveFile } from '../../core/save-file.ts';

/**
 * The fields copied unchanged into the body of a confirmation. The enterprise and the business
 * entity are added separately in `confirmAppraisal`, the second because it is sent under another
 * name.
 */
const CONFIRMED_FIELDS = [
  'work_resource',
  'appraisal_template_name',
  'coverage_start_date',
  'coverage_end_date',
  'assigned_date',
  'coverage_days',
  'effort_log_details',
  'absence_log_details',
  'weekend_details',
  'appraisal_elements',
  'is_enabled',
] as const;

/**
 * The body shared by saving and confirming a part. `business_entity_name` is sent as
 * `business_entity`, and whatever is not listed, such as the project leaders or the completion
 * date, stays behind. A new field reaches the server only if it is added here.
 */
function partBody(part: WorkAppraisalPL) {
  const { enterprise, business_entity_name, work_appraisals_core_id, work_project, appraisal_elements, is_enabled } =
    part;
  return {
    enterprise,
    business_entity: business_entity_name,
    work_appraisals_core_id,
    work_project,
    appraisal_elements,
    is_enabled,
  };
}

@Injectable({ providedIn: 'root' })
export class WorkAppraisalsService {
  readonly #appraisals = inject(Collections).of(workAppraisal);
  readonly #parts = inject(Collections).of(appraisalPart);
  readonly #spreadsheets = inject(Spreadsheets);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);

  /**
   * Takes a whole appraisal but uses only its id and enterprise, so a copy that is out of date
   * will do to fetch the current one.
   */
  get({ _id, enterprise }: WorkAppraisal): Promise<WorkAppraisal> {
    return this.#appraisals.get(_id, [['enterprise.enterprise_id', enterprise.enterprise_id]], true);
  }
  /**
   * Finds the parts by the id of the appraisal they belong to, not by ids of their own, and
   * returns just the rows of the answer.
   */
  async getPLAppraisals({ _id, enterprise }: WorkAppraisal): Promise<WorkAppraisalPL[]> {
    const query = [
      ['work_appraisals_core_id', _id],
      ['enterprise.enterprise_id', enterprise.enterprise_id],
    ] as const;
    return (await this.#parts.list(query, true)).rows;
  }

  /**
   * The level goes with the rows, because one appraisal holds the rows of several levels. The
   * caller may send just some of a level's rows.
   */
  rate(id: number, level: Level, appraisal_elements: readonly AppraisalElementRating[]): Promise<unknown> {
    return this.#appraisals.run('rate', { level, appraisal_elements }, id);
  }

  /**
   * The id is passed separately, as `partBody` does not include it.
   */
  updatePLAppraisals(id: number, part: WorkAppraisalPL): Promise<unknown> {
    return this.#parts.update(id, partBody(part));
  }

  /** The server confirms what it has stored: it takes only the step from the body. */
  confirmAppraisal(step: string, appraisal: WorkAppraisal): Promise<unknown> {
    // Copies the listed fields by name; one that is missing on the appraisal becomes undefined.
    const fields = Object.fromEntries(CONFIRMED_FIELDS.map((name) => [name, appraisal[name]]));
    const body = { enterprise: appraisal.enterprise, business_entity: appraisal.business_entity_name, ...fields };
    // `step` is added last, so no copied field can replace it. The appraisal's `updatedAt` goes
    // beside the body and should come from the latest read.
    return this.#appraisals.run('confirm', { ...body, step }, appraisal._id, appraisal.updatedAt);
  }

  /**
   * Needs no step, unlike the confirmation of an appraisal, since a part is confirmed as a whole.
   */
  confirmPLAppraisal(part: WorkAppraisalPL): Promise<unknown> {
    return this.#parts.run('confirm', partBody(part), part._id, part.updatedAt);
  }

  /**
   * Returns only the name of the report's file; the content has to be fetched with a second
   * request, as `downloadClick` does.
   */
  async getAppraisalReport(tracker: boolean, query: readonly QueryPart[]): Promise<string> {
    // The caller's conditions come first, followed by the kind of report and the language.
    const asked = [...query, ['tracker', tracker] as const, inOwnLanguage()];
    return (await this.#appraisals.special<{ fileName: string }>('appraisalreport', asked, true)).fileName;
  }

  async downloadClick(report: 'TRACKER' | 'PLTLBURatings', query: readonly QueryPart[]): Promise<void> {
    try {
      // Two requests in a row, as the second needs the file name from the first. 'TRACKER' asks
      // with `tracker` true, 'PLTLBURatings' with false.
      const fileName = await this.getAppraisalReport(report === 'TRACKER', query);
      saveFile(await firstValueFrom(this.#spreadsheets.reportlist(fileName)), fileName, WORKBOOK);
    } catch (error) {
      // A failure in either request or in saving the file ends here: it is logged and shown, and
      // the returned promise still resolves. Callers cannot tell from it whether a file was saved.
      this.#logger.setLoggerError('WorkAppraisalsService', 'downloadClick', error);
      this.#refusals.show(error);
    }
  }
}
