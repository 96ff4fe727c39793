import { computed, inject, Injectable, Injector, runInInjectionContext, signal } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { SpokenNotices } from '../../core/notices/spoken-notices.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { ApiError, parseApiError } from '../../core/rest/api-error.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { AccountGate } from '../../core/rights/account-gate.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { saveFile } from '../../core/save-file.ts';
import { FormDialogs } from '../forms/form-dialogs.ts';
import type { PageContext } from '../kinds/kind.ts';
import { labelIn } from '../kinds/label-in.ts';
import { ReferenceNames } from '../references/reference-names.ts';
import type { ListRow } from '../table/list-row.ts';
import { RowContexts } from '../table/row-contexts.ts';
import { LaterChanges } from './later-changes.ts';
import { inTableOrder, type Offer, offersIn, rightOf, valueFor } from './offers.ts';
import type { Acted } from './presets.ts';
import type { ActionSteps, Answers, Follows, Place } from './record-action.ts';

/** A record, or a list's row of one. */
type Target = { readonly _id: number };

/** The list or page whose records are acted on. */
export interface ActionHost {
  context(): PageContext<StoredRecord>;
  /** A record was changed or removed. The action ends once a list has been read again. */
  changed(): unknown;
  /** An action on this row was refused or called off. */
  failed?(row: ListRow): void;
  /** Shows a refusal in the page's error line; without it, a notice does. */
  showError?(line: string): void;
}

/** Offers and carries out the actions of a kind. Each host provides its own instance. */
@Injectable()
export class RecordActions {
  readonly #router = inject(Router);
  readonly #injector = inject(Injector);
  readonly #rows = inject(RowContexts);
  readonly #collections = inject(Collections);
  readonly #navigation = inject(PageNavigation);
  readonly #notices = inject(UiUtilsService);
  readonly #spoken = inject(SpokenNotices);
  readonly #refusals = inject(Refusals);
  readonly #dialogs = inject(Dialogs);
  readonly #forms = inject(FormDialogs);
  readonly #texts = inject(TranslateService);
  readonly #sheet = inject(ActionSheet);
  readonly #references = inject(ReferenceNames);
  readonly #rights = inject(RightsService);
  readonly #gate = inject(AccountGate);
  readonly #logger = inject(LoggerService);
  readonly #later = inject(LaterChanges);
  #host!: ActionHost;

  /** The records that an action is under way for. */
  readonly #busy = signal<readonly number[]>([]);
  readonly isBusy = computed(() => this.#busy().length > 0);
  /** Something was done with it, so that a newer one is on its way. */
  readonly #outdated = signal<Target | undefined>(undefined);

  readonly #context = computed(() => this.#host.context() as PageContext<Acted>);
  readonly #offers = computed(() => {
    const offer = (place: Place | 'tap') => this.#inContext(() => offersIn(place, this.#context()));
    return { table: offer('table'), sheet: offer('sheet'), view: offer('view'), tap: offer('tap') };
  });

  attach(host: ActionHost): void {
    this.#host = host;
  }

  offered(place: Place | 'tap', record: Target, rows = this.#rows.now()): Offer[] {
    return this.#inContext(() => this.#offers()[place](record as Acted, rows));
  }

  /** For the data table's `actions`. */
  readonly inTable = (row: Target, rows = this.#rows.now()): Offer[] => inTableOrder(this.offered('table', row, rows));
  /** For the data table's `enablethreedots`. */
  readonly hasSheet = (row: Target): boolean => this.offered('sheet', row).length > 0;

  /** Whether the kind declares the action and the role has its right, whatever the record. */
  grants(name: string): boolean {
    const { kind, can } = this.#context();
    return !!kind.actions?.[name] && can(rightOf(kind, name));
  }

  /** A tap on a row opens it: its view, or its form where there is only that. */
  open(row: Target): void {
    const usable = [...this.offered('sheet', row), ...this.offered('table', row)].filter(({ isInert }) => !isInert);
    const named = (wanted: string) => usable.find(({ name }) => name === wanted);
    const offer = this.offered('tap', row)[0] ?? named('VIEW') ?? named('EDIT');
    if (offer) void this.perform(offer, row);
  }

  openSheet(record: Target, place: 'sheet' | 'view' = 'sheet'): void {
    const { core, list, sortsSheet } = this.#context().kind;
    const entries = this.offered(place, record).map((offer) => ({
      text: offer.label,
      icon: offer.entry.icon || 'circle-dot',
      handler: () => this.perform(offer, record),
    }));
    const shown = ({ text }: { text: string }) => this.#texts.instant(text) as string;
    if (sortsSheet) entries.sort((a, b) => shown(a).localeCompare(shown(b)));
    // As the row's first line writes it: a person's full name, not the first name alone.
    const [heading] = [list?.lines?.[0]].flat();
    const own = typeof valueAt(record, core.display) === 'string' ? this.#references.nameOf(core, record) : '';
    const name = (record as ListRow).shown?.[String(heading)]?.text || own;
    if (entries.length) void this.#sheet.present(entries, name);
  }

  /** Carries out what a table has reported, if it is still on offer. */
  run(name: string, row: Target): void {
    const offer = this.offered('table', row).find((one) => one.name === name && !one.isInert);
    if (offer) void this.perform(offer, row);
    else this.#host.failed?.(row as ListRow);
  }

  /** Nothing can be done with it for a moment. What others do, and make the page read again, doesn't stop anybody. */
  isWaiting(record: Target): boolean {
    return this.isBusy() || this.#outdated() === record;
  }

  async perform({ name, steps, label }: Offer, target: Target): Promise<void> {
    if (name === 'BACK') return void (await this.#finish(steps, target as Acted, name));
    if (this.#busy().includes(target._id)) return this.#host.failed?.(target as ListRow);
    // A table flips its switch as soon as it has reported the press.
    const record = { ...target } as Acted;
    this.#busy.update((ids) => [...ids, record._id]);
    this.#host.showError?.('');
    try {
      if ((await this.#mayStart(steps, record)) && (await this.#carryOut(steps, record, label)))
        if (await this.#finish(steps, record, name)) this.#outdated.set(target);
        else this.#host.failed?.(target as ListRow);
    } catch (error) {
      this.#host.failed?.(target as ListRow);
      this.#logger.setLoggerError(this.#source(), steps.logAs ?? steps.action ?? name, error);
      this.#explain(error);
    } finally {
      this.#busy.update((ids) => ids.filter((id) => id !== record._id));
    }
  }

  async #mayStart({ guest, confirm, declined, refuse }: ActionSteps<Acted>, record: Acted): Promise<boolean> {
    if (guest && this.#rights.validateAccess()) {
      await this.#gate.accessDeniedPopup();
      return false;
    }
    const question = confirm && this.#value(confirm, record);
    if (question && !(await this.#dialogs.confirm(question))) {
      if (declined === 'reload') this.#host.changed();
      if (declined === 'back') await this.#navigation.returnOr(this.#context().pathTo('list', record));
      return false;
    }
    const warning = refuse && (await this.#value(refuse, record));
    if (warning) this.#notices.displayWarningMessage(warning);
    return !warning;
  }

  /** False when the person called it off. */
  async #carryOut(steps: ActionSteps<Acted>, record: Acted, label: string): Promise<boolean> {
    const { ask, go, download, run } = steps;
    if (ask) return this.#ask(steps, record, label);
    if (go) await this.#router.navigateByUrl(this.#value(go, record));
    else if (run) await this.#tried(async () => this.#value(run, record));
    else if (download) {
      const { data, name } = await this.#value(download, record);
      saveFile(data, name);
    } else if (sends(steps)) await this.#send(steps, record, {});
    return true;
  }

  async #ask(steps: ActionSteps<Acted>, record: Acted, label: string): Promise<boolean> {
    const layout = this.#value(steps.ask!, record);
    const { enterprise, parent } = this.#context();
    const answers = await this.#forms.ask({
      title: label,
      layout,
      text: steps.explains && this.#value(steps.explains, record),
      submitLabel: steps.submitLabel ?? label,
      cancelLabel: steps.cancelLabel,
      values: steps.start && this.#value(steps.start, record),
      place: { enterprise, parent, record: { ...record } },
      submit: {
        send: ({ values }) => this.#send(steps, record, values),
        log: [this.#source(), steps.logAs ?? steps.action ?? label],
      },
    });
    return answers !== undefined;
  }

  #send(steps: ActionSteps<Acted>, record: Acted, answers: Answers): Promise<unknown> {
    return this.#tried(() => this.#decide(steps, record, answers, record.updatedAt));
  }

  /** Nobody approves what they haven't seen: where people have changed it since, the person looks and chooses again. */
  async #decide(steps: ActionSteps<Acted>, record: Acted, answers: Answers, seen?: string): Promise<unknown> {
    try {
      return await this.#request(steps, record, answers, seen);
    } catch (error) {
      if (parseApiError(error).error?.text !== CHANGED_MEANWHILE) throw error;
      const { kind, enterprise } = this.#context();
      const query = [['enterprise.enterprise_id', enterprise.enterprise_id]] as const;
      // Not every record that is listed can be read by itself.
      const now = await this.#collections
        .of(kind.core)
        .get(record._id, query, true)
        .catch(() => undefined);
      const changes = now && this.#later.between(record, now, this.#context());
      // Where no newer version can be read, there is none to wait for.
      if (!changes) return this.#decide(steps, record, answers, now?.updatedAt === seen ? undefined : now?.updatedAt);
      // A dialog that is still open is about the new version from now on.
      Object.assign(record, now);
      const values = { changes };
      throw new ApiError({ status: 409, error: { code: 'CHANGED_MEANWHILE', text: 'ACTIONS.LOOK_AGAIN', values } });
    }
  }

  /** What was on offer and is refused has changed since it was read, by somebody else or with time. */
  async #tried<Result>(change: () => Promise<Result>): Promise<Result> {
    try {
      return await change();
    } catch (error) {
      if ([403, 404, 409].includes(parseApiError(error).status)) this.#host.changed();
      throw error;
    }
  }

  #request({ action, send }: ActionSteps<Acted>, record: Acted, answers: Answers, seen?: string): Promise<unknown> {
    const body = send ? this.#inContext(() => send(record, this.#context(), answers, seen)) : answers;
    if (typeof (body as Promise<unknown>).then === 'function') return body as Promise<unknown>;
    const { core } = this.#context().kind;
    const client = this.#collections.of(core);
    // A transition that is known by its body needs no name in the address.
    const marks = core.workflow?.transitions.get(action ?? '')?.[0]?.body;
    return action && !marks
      ? client.run(action, body, record._id, seen)
      : client.patch(record._id, { ...body, ...marks }, action && seen);
  }

  /** True when the record is read again. */
  async #finish(steps: ActionSteps<Acted>, record: Acted, name: string): Promise<boolean> {
    const { kind, pathTo } = this.#context();
    const after = this.#value(steps.after ?? (sends(steps) ? 'reload' : 'stay'), record);
    const { view } = kind.actions?.[name] ?? {};
    if (sends(steps) || after === 'reload') this.#navigation.changeEvent(kind.module);
    // Nobody is told that something is done which the rows don't show yet.
    if (after === 'reload') await this.#host.changed();
    if (steps.toast) this.#notices.displaytoastMessage(this.#value(steps.toast, record));
    // A list shows what has happened by itself, but only to those who see it.
    else if (typeof view === 'object' && view.toast) this.#spoken.say(this.#value(view.toast, record));
    if (after === 'list') await this.#navigation.redirectToUrl([pathTo('list', record)]);
    if (after === 'back') await this.#navigation.returnOr(pathTo('list', record));
    return after === 'reload';
  }

  #explain(error: unknown): void {
    const labelOf = (field: string) => labelIn(this.#context().kind.fields, field);
    if (this.#host.showError) this.#host.showError(this.#refusals.explain(error, undefined, labelOf));
    else this.#refusals.show(error, labelOf);
  }

  #value<Value>(given: Follows<Acted, Value>, record: Acted): Value {
    return this.#inContext(() => valueFor(given, record, this.#context()));
  }
  #inContext<Result>(hook: () => Result): Result {
    return runInInjectionContext(this.#injector, hook);
  }
  #source(): string {
    const { logAs, core } = this.#context().kind;
    return logAs ?? `${core.path}.actions`;
  }
}

/** With `go`, an action is only named for its rule. */
const sends = ({ action, send, ask, go }: ActionSteps<Acted>) => !go && !!(action ?? send ?? ask);
