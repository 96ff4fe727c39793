import { inject } from '@angular/core';
import { CHANGED_MEANWHILE, TAKEN } from '../../../domain/records/rules.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { parseApiError, UPLOAD_CANCELLED } from '../../core/rest/api-error.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import type { Following, FormContext, FormRule, Hook } from './form-context.ts';
import type { Values } from './form-field.ts';
import type { Check, FormStore } from './form-store.ts';

/** What a form asks before it sends, and how it words a refusal. */
export interface FormChecks<T = Values> {
  /** Asked first, in this order. All other fields are asked after them. */
  readonly order?: readonly Check<T>[];
  /** Asked last; the message stands in the error line. */
  readonly rules?: readonly FormRule<T>[];
  /** A question that must be answered with yes. */
  readonly confirm?: Following<string | undefined, T>;
  /** The error line for a refusal, by the server's code or by the status. Others get the common texts. */
  readonly codes?: Readonly<Record<string | number, string>>;
  /** What the server has refused can't be sent again as it is: Submit is disabled until something is changed. */
  readonly locksOnRefusal?: boolean;
}

export interface Submission<T = Values, Reply = unknown> extends FormChecks<T> {
  readonly send: Hook<Promise<Reply>, T>;
  /**
   * Asked when the server says that somebody else has changed the record meanwhile: brings their changes in. With
   * `false` the person decides, else the form is sent again.
   */
  readonly renew?: Hook<Promise<boolean>, T>;
  /** What the rules of the form's kind are asked about; its values, when not given. */
  readonly record?: Hook<object, T>;
  /** A whole translation key. */
  readonly toast?: Following<string | undefined, T>;
  /** The module whose kept pages are stale afterwards. */
  readonly announce?: string;
  /** The source and the operation under which a failure is logged. */
  readonly log: readonly [source: string, operation: string];
  /** Leaves the page, or whatever else follows. The form stays busy meanwhile. */
  readonly exit?: (reply: Reply, context: FormContext<T>) => unknown;
}

/** The one way in which forms are sent; `FormStore.submit` leads here. A form that fails keeps what was typed. */
export async function submit<T, Reply>(form: FormStore<T>, submission: Submission<T, Reply>): Promise<boolean> {
  const dialogs = inject(Dialogs);
  const kept = inject(AppRouteReuseStrategy);
  const logger = inject(LoggerService);
  const navigation = inject(PageNavigation);
  const notices = inject(UiUtilsService);
  const refusals = inject(Refusals);
  const { order, rules, record, confirm, codes, send, renew, toast, announce, log, exit } = submission;

  const isReady = async () => {
    await form.settle();
    return form.check(order, rules) && form.obeys(form.follow(record) ?? form.values());
  };

  if (form.busy() || form.refused()) return false;
  form.busy.set(true);
  form.error.set('');
  try {
    if (!(await isReady())) return false;
    const question = form.follow(confirm);
    if (question && !(await dialogs.confirm(question))) return false;

    let reply: Reply;
    for (let times = 0; ; times++)
      try {
        reply = await form.follow(send);
        break;
      } catch (failure) {
        if (!renew || times > 2 || parseApiError(failure).error?.text !== CHANGED_MEANWHILE) throw failure;
        if (!(await form.follow(renew)) || !(await isReady())) return false;
      }
    if (announce) {
      kept.clearModuleRouteCache(announce);
      navigation.changeEvent(announce);
    }
    try {
      for (const member of form.members()) await member.saveUnsent?.();
    } catch (failure) {
      // The record is stored already: the next attempt goes on from there.
      await form.follow(renew)?.catch(() => false);
      throw failure;
    }
    form.hasInput.set(false);
    const message = form.follow(toast);
    if (message) notices.displaytoastMessage(message);
    await form.follow((context) => exit?.(reply, context));
    return true;
  } catch (failure) {
    if (failure === UPLOAD_CANCELLED) return false;
    logger.setLoggerError(...log, failure);
    const { status, error } = parseApiError(failure);
    if (submission.locksOnRefusal && status >= 400 && status < 500) form.refused.set(true);
    const [byCode, byStatus] = [codes?.[error?.code ?? ''], codes?.[status]];
    if (error?.text && !byCode) form.refuse({ ...error, text: (error.text === TAKEN && byStatus) || error.text });
    else form.error.set(refusals.explain(failure, byCode ?? byStatus));
    return false;
  } finally {
    form.busy.set(false);
  }
}
