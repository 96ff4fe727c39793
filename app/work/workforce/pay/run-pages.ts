import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { PageKind } from '../../../../domain/constants/pages.ts';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { periodName } from '../../../../domain/work/workforce/pay/period-name.ts';
import {
  CLOSED,
  isForOthersFirst,
  type PayRun,
  remarksOn,
  RUN_STATUSES,
  type RunKind,
  type RunRow,
  type RunStatusEntry,
} from '../../../../domain/work/workforce/pay/pay-run.ts';
import { amountText, figureText } from '../../../core/amounts.ts';
import type { Question } from '../../../core/dialogs/confirm-dialog.component.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { LocalStorageUtils } from '../../../core/local-storage.ts';
import { Spreadsheets } from '../../../core/records/spreadsheets.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { session } from '../../../core/session/session.ts';
import type { ActionSteps, RecordActionTable } from '../../../framework/actions/record-action.ts';
import type { ColumnGetter } from '../../../framework/columns/column-header.ts';
import { enterpriseLookups } from '../../../framework/field-groups/field-group.ts';
import { attachments } from '../../../framework/files/attachments.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { KindLayout } from '../../../framework/forms/form-declaration.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { actionHistory } from '../../../framework/history/action-history.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { kind, type Kind, type PageContext } from '../../../framework/kinds/kind.ts';
import { stateCell } from '../../../framework/table/record-state.ts';
import { FieldTexts } from '../../../framework/views/field-texts.ts';
import { dayOfMonth } from '../today.ts';
import type { RunGrid } from './run-grid.component.ts';

interface RunPages extends Omit<RunGrid, 'run' | 'columns'> {
  readonly title: string;
  readonly base: string;
  readonly module: string;
  /** Addresses below the base. */
  readonly listPath?: string;
  readonly approvalPath: string;
  /** What its attachments are kept under. */
  readonly objectType: PageKind;
  readonly listColumns: ColumnGetter;
  readonly rowColumns: ColumnGetter;
  readonly statusLabel: string;
  /** In which the two kinds differ, and the order of the phone's sheet. */
  readonly actions: RecordActionTable<PayRun>;
}

/** The server works it out from the approval settings as they are now. */
export const mayApprove = ({ approveAccess }: PayRun): boolean => approveAccess === true;

const statusText = ({ statuses }: Partial<PayRun>) =>
  inject(FieldTexts).ofValue(statuses?.at(-1)?.status, 'lookup').text;

const MOST_NAMES = 20;

/** Of a remark: an amount, or else hours. */
const figureIn = (text: string, figure: number) =>
  text === 'WORK_PAY_RUNS.NO_NET_PAY' ? amountText(figure) : figureText(figure);

/** What the run's approvers should know: a text key each, and whom it is about. */
const remarksIn = (run: RunKind, record: object): { text: string; names: string }[] =>
  remarksOn(run, (valueAt(record, run.rows) ?? []) as RunRow[]).map(({ text, about }) => {
    const names = about
      .slice(0, MOST_NAMES)
      .map(({ name, figure }) => (figure === undefined ? name : `${name} (${figureIn(text, figure)})`));
    return {
      text,
      names: [...names, ...(about.length > MOST_NAMES ? [`+${about.length - MOST_NAMES}`] : [])].join(', '),
    };
  });

/** Nothing, when the approver has nothing to consider. */
function remarksQuestion(run: RunKind, record: PayRun): Question | undefined {
  const texts = inject(TranslateService);
  const lines = remarksIn(run, record).map(({ text, names }) => `${texts.instant(text)}: ${names}.`);
  return lines.length
    ? { title: 'WORK_PAY_RUNS.TO_CHECK', text: lines.join(' '), yes: 'COMMON_BUTTONS.BUTTON_APPROVE' }
    : undefined;
}

/** Only what was entered is sent, and only of the rows that were changed: somebody else may be working on others. */
function changedRows(run: RunKind, { values, record }: FormContext<PayRun>): object[] {
  const stored = new Set(valueAt(record, run.rows) as RunRow[]);
  const sent = ['work_resource', run.choice.field, ...Object.keys(run.adjustments)];
  return (valueAt(values, run.rows) as RunRow[])
    .filter((row) => !stored.has(row))
    .map((row) => Object.fromEntries(sent.map((field) => [field, valueAt(row, field) ?? null])));
}

/** Notes without an action keep the status that the record has. */
function history({ values, record }: FormContext<PayRun>): object {
  const [status, comment] = [values['$status'], String(values['$comment'] ?? '').trim()];
  return { statuses: [...record!.statuses, ...(status || comment ? [{ status, comment }] : [])] };
}

/** What an entry of the history notes: what somebody wrote, or what took the approvals back. */
function notesOf({ comment, changed }: RunStatusEntry): string | undefined {
  if (!changed) return comment;
  const [texts, dates] = [inject(TranslateService), inject(DatesService)];
  const { from, figures = [], more } = changed;
  if (from) {
    const [start, end] = [from.start_date, from.end_date].map((day) => dates.dbTimezoneFormat(day));
    return texts.instant('WORK_PAY_RUNS.PERIOD_CHANGED', { start, end }) as string;
  }
  const names = figures.map(({ name, before, after }) =>
    before === after
      ? name
      : `${name} (${[before, after].map((one) => (one === undefined ? '–' : figureText(one))).join(' → ')})`,
  );
  return texts.instant('WORK_PAY_RUNS.FIGURES_CHANGED', {
    names: [...names, ...(more ? [`+${more}`] : [])].join(', '),
  });
}

/** An approval can be chosen only by the approver whose turn it is. */
async function statusOptions(chainStatuses: readonly string[], context: FormContext<PayRun>) {
  const { enterprise, next_status } = context.record!;
  const options = await enterpriseLookups(RUN_STATUSES)({ enterprise });
  return options.filter(({ lookup_name }) => lookup_name === next_status || !chainStatuses.includes(lookup_name));
}

function fieldsOf(run: RunKind, pages: RunPages, chainStatuses: readonly string[]): KindLayout<PayRun> {
  const grid: RunGrid = { ...pages, run, columns: pages.rowColumns };
  return {
    [run.entity]: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    basis: { label: 'COMMON_FIELDS.BASIS', pick: 0 },
    status: {
      label: 'COMMON_FIELDS.STATUS',
      control: 'shown',
      in: ['edit', 'view'],
      view: { text: ({ record }) => statusText(record ?? {}) },
    },
    start_date: { label: 'COMMON_FIELDS.START_DATE' },
    end_date: { label: 'COMMON_FIELDS.END_DATE' },
    next_approvers: {
      ...shown<PayRun>(
        'WORK_PAY_RUNS.WAITS_FOR',
        ({ record }) => record?.next_approvers?.join(', ') || 'WORK_PAY_RUNS.NO_APPROVER',
      ),
      in: ['edit', 'view'],
      when: ({ record }) => record?.status !== CLOSED,
    },
    ...inSection<PayRun>(
      'WORK_ABSENCES.PLEASE_NOTE',
      Object.fromEntries(
        Object.keys(run.remarks).map((key) => {
          const text = `WORK_PAY_RUNS.${key}`;
          const namesIn = ({ values }: FormContext<PayRun>) =>
            remarksIn(run, values).find((remark) => remark.text === text)?.names;
          return [
            `$${key}`,
            {
              ...shown<PayRun>(text, namesIn),
              wide: true,
              in: ['edit', 'view'],
              when: (context) => !!namesIn(context),
            },
          ] as const;
        }),
      ) as KindLayout<PayRun>,
    ),
    [run.rows]: {
      label: 'WORK_PAY_RUNS.FIGURES',
      control: () => import('./run-grid.component.ts').then((file) => file.RunGridComponent),
      inputs: { grid },
      readsItself: true,
      wide: true,
      in: ['edit', 'view'],
      send: (context: FormContext<PayRun>) => ({ [run.rows]: changedRows(run, context) }),
    },
    statuses: {
      ...actionHistory<RunStatusEntry>({
        label: 'WORK_PAY_RUNS.HISTORY',
        numbered: true,
        read: (entry) => ({
          action_date: new Date(entry.last_updatedAt).toISOString(),
          action_taken: entry.status,
          acted_by: { work_resource_name: entry.actedBy },
          action_comment: notesOf(entry),
        }),
      }),
      in: ['edit', 'view'],
    },
    ...inSection<PayRun>('WORK_PAY_RUNS.NEW_STATUS', {
      $status: {
        label: pages.statusLabel,
        control: 'select',
        in: ['edit'],
        options: (context) => statusOptions(chainStatuses, context),
      },
      $comment: { label: 'COMMON_FIELDS.NOTES', control: 'text', max: 500, in: ['edit'] },
    }),
    $attachments: attachments({ objectType: pages.objectType }),
  };
}

async function workbookOf({ _id }: PayRun, { kind: { core } }: PageContext<PayRun>) {
  const [client, spreadsheets] = [inject(Collections).of(core), inject(Spreadsheets)];
  const { filePath } = await client.run<{ filePath: string }>(
    'reportdump',
    { action: 'reportdump', language: session.language },
    _id,
  );
  return { name: filePath, data: await firstValueFrom(spreadsheets.reportlist(filePath)) };
}

const isApprovalPage = (_run: PayRun, { route }: PageContext<PayRun>) => route.snapshot.paramMap.has('title');

/** Whoever approves must have seen what they approve, and so must those before them. */
const approvesOtherFigures =
  (run: RunKind, chainStatuses: readonly string[]) =>
  ({ values, record }: FormContext<PayRun>): string | undefined => {
    const isApproval = chainStatuses.includes(String(valueAt(values['$status'], 'lookup_name')));
    return record && isApproval && isForOthersFirst(run.core, record, values) ? 'WORK_PAY_RUNS.GOES_BACK' : undefined;
  };

const STEPS: Readonly<Record<string, ActionSteps<PayRun>>> = {
  APPROVAL: { right: 'APPROVE', go: (run, { pathTo }) => pathTo('approval', run).replace(':title', 'APPROVAL') },
  DOWNLOAD: { download: workbookOf, logAs: 'getDump' },
  REFRESH: {
    primary: false,
    action: 'refresh',
    confirm: (run, { kind }) => (kind.core.decided?.made(run) ? 'WORK_PAY_RUNS.REFRESH_APPROVED' : undefined),
    toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_REFRESH',
  },
};

/** The pages of attendances or of payrolls. Both draw on one list of statuses, so each knows those of both chains. */
export function runPages(run: RunKind, pages: RunPages, chainStatuses: readonly string[]): Kind<PayRun> {
  const { title, base, module, listPath = '', approvalPath, listColumns } = pages;
  // The stored name is in English.
  const name = (record: PayRun) =>
    `${inject(FieldTexts).ofValue(valueAt(record, run.entity), 'lookup').text}, ${periodName(record)}`;
  return kind(run.core, {
    title,
    base,
    module,
    paths: { list: base + listPath, approval: `${base}/:id/${approvalPath}/:title` },
    fields: fieldsOf(run, pages, chainStatuses),
    actions: {
      ...Object.fromEntries(Object.entries(pages.actions).map(([key, own]) => [key, { ...STEPS[key], ...own }])),
      APPROVE: {
        only: 'view',
        label: 'COMMON_BUTTONS.BUTTON_APPROVE',
        primary: true,
        action: 'approve',
        when: mayApprove,
        confirm: (record) => remarksQuestion(run, record),
        send: ({ enterprise, next_status, statuses }, { me }) => ({
          enterprise,
          status: next_status,
          user_profile_id: me,
          sno: statuses.length + 1,
        }),
        toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_APPROVE',
        after: 'back',
        logAs: 'approvalButton',
      },
      BACK: { when: (record, context) => mayApprove(record) || isApprovalPage(record, context) },
    },
    list: {
      columns: listColumns,
      cells: {
        [run.core.display]: name,
        status: (one) => stateCell(statusText(one), one.statuses?.at(-1)?.status.lookup_name),
      },
      lines: [run.core.display, ['start_date', 'end_date'], 'status'],
    },
    create: { start: () => ({ start_date: dayOfMonth(-1, 1), end_date: dayOfMonth(0, 0) }) },
    edit: {
      title: name,
      rules: [approvesOtherFigures(run, chainStatuses)],
      body: history,
      decides: ({ values }) => !!values['$status'],
    },
    view: {
      title: name,
      opened({ approver_role }) {
        for (const key of approver_role
          ? [storageKeysEnum.WORK_APPROVAL_ROLE, storageKeysEnum.LOGIN_APPROVER_ROLE]
          : [])
          LocalStorageUtils.storeValue(key, approver_role!);
      },
    },
  });
}
