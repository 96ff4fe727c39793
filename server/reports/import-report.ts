import { LANGUAGES } from '../../domain/admin/config/languages.ts';
import { errorText } from '../../domain/records/error-text.ts';
import type { Fault } from '../../domain/records/rules.ts';
import { appText } from '../engine/http/app-texts.ts';
import { Refusal } from '../engine/http/refusal.ts';
import type { ImportRemark } from '../engine/records/collection.ts';

/** What became of a record. */
export type Outcome = { readonly done: Done; readonly remark?: ImportRemark } | Refusal;
export type Done = keyof typeof DONE;

const DONE = { CREATED: 'Created', CHANGED: 'Changed', UNCHANGED: 'There already' };
const RESULT = { text: 'IMPORTS.RESULT', message: 'Result' };

/** What an import says of its rows, in the importer's language, or in English where no app was built. */
export class ImportReport {
  readonly #clientFolder: string;
  readonly #language: string;
  readonly #columnOf: (field: string) => string;

  constructor(clientFolder: string, language: string, columnOf: (field: string) => string) {
    this.#clientFolder = clientFolder;
    this.#language = language;
    this.#columnOf = columnOf;
  }

  /** The column that the report adds. */
  title(): Promise<string> {
    return this.#say(RESULT);
  }

  /** A report that is corrected and imported has the column already, maybe in another language. */
  async isTitle(name: string | undefined): Promise<boolean> {
    const known = LANGUAGES.map(({ language_code }) => appText(RESULT, this.#clientFolder, language_code));
    return [RESULT.message, ...(await Promise.all(known))].includes(name);
  }

  async tell(outcome: Outcome): Promise<string> {
    if (outcome instanceof Refusal) {
      const reason = await this.#reasonOf(outcome);
      return this.#say({ text: 'IMPORTS.REFUSED', values: { reason }, message: `Refused: ${reason}` });
    }
    const { done, remark } = outcome;
    const said = [{ text: `IMPORTS.${done}`, message: DONE[done] }, remark].flatMap((one) => one ?? []);
    return (await Promise.all(said.map((one) => this.#say(one)))).join(' · ');
  }

  /** Of the rows that are about the same record as a wrong one. */
  tellOther(row: number): Promise<string> {
    return this.#say({ text: 'IMPORTS.ROW_REFUSED', values: { row }, message: `Refused, because row ${row} is` });
  }

  async #say({ message, ...fault }: ImportRemark): Promise<string> {
    return (await appText(fault, this.#clientFolder, this.#language)) ?? message;
  }

  async #reasonOf({ body }: Refusal): Promise<string> {
    const found = errorText({ status: body.statusCode, error: body });
    for (const { line, warning, values, value = '' } of [found, found.otherwise ?? {}]) {
      const fault: Fault = { text: line ?? warning ?? '', values: { ...values, ARD: value } };
      const said = await appText(fault, this.#clientFolder, this.#language);
      const field = body.field && `${this.#columnOf(body.field)}: `;
      if (said) return (field ?? '') + said.replaceAll('&&ARD&&', () => value);
    }
    return body.message.replaceAll('&&', '');
  }
}
