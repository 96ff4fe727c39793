/*
 * Loads one project together with its transaction types and the state of its gateway, fills a
 * donation form and sends the gift as an order. The chosen transaction type decides the channel,
 * and the channel decides the fields on show, the shape of the order and what follows it. Loading
 * fills the form before the page resource gets its value, so the form is first drawn with its
 * defaults in place. An obstacle, such as a closed project, disables the submit button. After the
 * order is accepted, a gateway gift goes on to the payment, while a check or cash gift thanks the
 * donor and leaves the page.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  isActiveProject,
  mayChooseTransaction,
  PROJECTS_BASE,
  type DonateProject,
} from '../../../domain/commerce/donations/donate-project.ts';
import {
  AMOUNT_DIGITS,
  amountFault,
  channelOf,
  donation,
  type Channel,
  type DonationOrder,
} from '../../../domain/commerce/donations/donation.ts';
import { PAYMENT_REFUSALS } from '../../../domain/commerce/payment-order.ts';
import type { LookupRef, NamedPerson } from '../../../domain/records/references.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { session } from '../../core/session/session.ts';
import { currencies } from '../../framework/field-groups/currency-options.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FormComponent } from '../../framework/forms/form.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { FormFields } from '../../framework/kinds/form-fields.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { PaymentGateway } from '../payments/payment-gateway.ts';
import { DonateProjectsService } from './donate-projects-service.ts';
import { ProjectProgressComponent } from './project-progress.component.ts';

/**
 * What the form holds, whatever the channel. The check fields have inputs for a check alone, and
 * `detailsOf` picks what belongs in the order.
 */
interface Gift {
  transaction_type: LookupRef;
  amount: string;
  currency: LookupRef;
  check_bank: string;
  check_number: string;
  user_profile: NamedPerson;
}

const SOURCE = 'DonatePayComponent';
/**
 * Heading of the section around the amount. It changes with the channel, since the same fields
 * serve all three.
 */
const SECTIONS: Readonly<Record<Channel, string>> = {
  check: 'COMMON_FIELDS.CHECK_DETAILS',
  cash: 'COMMON_BLOCK_TITLES.AMOUNT_DETAILS',
  gateway: 'COMMON_VALIDATION_MESSAGES.VALID_ENTER_DONATE_AMOUNT',
};

/**
 * Gives the order exactly one details object. An amount of 50 becomes TXNAMOUNT for the gateway,
 * `check_amount` for a check and `cash_amount` for cash. The gateway's details carry no currency.
 */
function detailsOf({ transaction_type, amount, currency, check_bank, check_number }: Gift) {
  const channel = channelOf(transaction_type);
  if (channel === 'gateway') return { payment_gateway_details: { TXNAMOUNT: amount } };
  return channel === 'check'
    ? { check_details: { check_number, check_bank, check_currency: currency, check_amount: amount } }
    : { cash_details: { cash_currency: currency, cash_amount: amount } };
}

/** Takes one donation: by check, in cash or through the gateway. */
@Component({
  selector: 'app-donate-pay',
  imports: [FormComponent, PageheaderComponent, ProjectProgressComponent, RecordUnreadComponent, TranslatePipe],
  template: `
    <app-pageheader pageName="DONATE_PROJECTS" [pageTitle]="titles()" showDependencySubMenu />
    @if (page.error()) {
      <app-record-unread [failure]="page.error()" [list]="list" (retried)="page.reload()" />
    } @else if (loaded(); as loaded) {
      <app-project-progress class="card" [record]="loaded.project" />
      @if (obstacle(); as text) {
        <p class="card fault" role="alert">{{ text | translate }}</p>
      }
      <app-form
        [form]="form"
        [layout]="layout()"
        submitLabel="COMMON_BUTTONS.BUTTON_DONATE"
        [submitDisabled]="!!obstacle()"
        (submitted)="pay(loaded.project)"
        (cancelled)="leave()"
      />
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
  `,
  styleUrl: '../../framework/views/record-page.scss',
  styles: `
    :host {
      max-width: 760px;
    }
  `,
  host: { class: 'whole-form' },
})
export class DonatePayComponent {
  readonly id = input.required<string>();
  readonly #projects = inject(DonateProjectsService);
  readonly #gateway = inject(PaymentGateway);
  readonly #configuration = inject(ConfigurationService);
  readonly #navigation = inject(PageNavigation);
  readonly #texts = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  /**
   * Borrowed from the declaration of a donation in its create form, so that both ask for the donor
   * alike. The cast is needed because that field is typed for a donation, not for a gift.
   */
  readonly #donor = inject(FormFields).of(
    donation,
    'user_profile',
    { label: 'DONATE_PROJECTS.DONOR', required: true },
    'create',
  ) as FormField<Gift>;
  /**
   * Drawn once for the life of the component and put into each request key. Sending the same gift
   * again from this page repeats its key, while a freshly opened page makes a different one.
   */
  readonly #visit = crypto.getRandomValues(new Uint32Array(3)).join('');

  protected readonly list = `${PROJECTS_BASE}/projects-list`;
  /**
   * Loads again when the id changes, and when the person retries after a failure.
   */
  protected readonly page = resource({ params: this.id, loader: ({ params }) => this.#getRecordById(params) });
  /**
   * Undefined while the first load runs and after a failure. Code that uses `loaded()!` relies on
   * the template, which asks for it in the loaded branch.
   */
  protected readonly loaded = computed(() => (this.page.hasValue() ? this.page.value() : undefined));
  /**
   * The enterprise is looked up when the function is called, because no project is there yet when
   * the store is built. Until then it yields an empty object.
   */
  protected readonly form: FormStore<Gift> = new FormStore<Gift>({}, () => {
    const enterprise = this.loaded()?.project.enterprise;
    return enterprise ? { enterprise } : {};
  });
  /**
   * Follows the form, so choosing another type recomputes the layout and the obstacle.
   */
  readonly #channel = computed(() => channelOf(this.form.values().transaction_type));
  protected readonly titles = computed(() => [
    { key: 'COMMON_PAGE_TITLES.DONATE_PROJECT' },
    ...(this.loaded() ? [{ value: this.loaded()!.project.donate_project_name }] : []),
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
  ]);
  /**
   * Gives the key of the text that explains why donating is impossible, or undefined if nothing is
   * in the way. A closed project comes first, as it rules out all channels. A missing gateway
   * matters just while the gateway is the chosen channel, so a check or cash still goes through.
   */
  protected readonly obstacle = computed(() => {
    const { project, hasGateway, gettransactionsEnabled } = this.loaded()!;
    if (!isActiveProject(project)) return 'DONATE_PROJECTS.CLOSED';
    if (hasGateway || this.#channel() !== 'gateway') return undefined;
    // Someone who may choose the type can switch to another one. Someone who may not is stuck with
    // the gateway, and so gets a different text.
    return gettransactionsEnabled ? `VALIDATION_MESSAGES.${PAYMENT_REFUSALS.NO_GATEWAY}` : 'DONATE_PROJECTS.NO_GATEWAY';
  });

  /**
   * Depends on the channel, so the fields for check and donor come and go as the type changes.
   */
  protected readonly layout = computed((): FormField<Gift>[] => {
    const { project, types, gettransactionsEnabled } = this.loaded()!;
    const channel = this.#channel();
    const type: FormField<Gift> = {
      name: 'transaction_type',
      label: 'BANK_DETAILS.TRANSACTION_TYPE',
      control: 'select',
      required: true,
      options: types,
      store: 'whole',
      clears: ['amount', 'check_bank', 'check_number'],
      // Goes back to the project's currency with each change of type. The currency is locked for
      // the gateway, so one chosen earlier for cash could not be corrected there.
      changed: () => ({ currency: project.currency }),
    };
    // Entries that do not fit the channel are `false` here and are dropped when the layout is put
    // together below.
    const details: (FormField<Gift> | false)[] = [
      channel === 'check' && { name: 'check_bank', label: 'BANK_DETAILS.BANK_NAME', control: 'text', max: 200 },
      channel === 'check' && { name: 'check_number', label: 'BANK_DETAILS.CHECK_NUMBER', control: 'text', max: 20 },
      channel !== 'gateway' && this.#donor,
      {
        name: 'amount',
        label: 'COMMON_FIELDS.AMOUNT',
        control: 'digits',
        max: AMOUNT_DIGITS,
        // Gifts are whole amounts, but a field that dropped the point would turn 12.50 into 1250.
        decimals: true,
        // Reports a bad amount as soon as it changes. An empty text clears the error that an
        // earlier amount left behind.
        changed: (context) => void this.form.error.set(this.#amountfunction(context)),
      },
      {
        name: 'currency',
        label: 'COMMON_FIELDS.CURRENCY',
        control: 'search',
        required: true,
        options: currencies,
        store: 'whole',
        // The gateway charges in the project's currency.
        locked: channel === 'gateway',
      },
    ];
    // Without the right to choose, the type has no field, but the one set while loading still
    // decides the channel.
    return [
      ...(gettransactionsEnabled ? [type] : []),
      ...details.flatMap((field) => (field ? { ...field, section: SECTIONS[channel] } : [])),
    ];
  });

  protected leave(): Promise<void> {
    return this.#navigation.returnOr(`${PROJECTS_BASE}/${this.id()}/view`);
  }

  /**
   * Checks the amount again on submit. The channel is read once beforehand, so that the toast and
   * the exit agree on it. An online gift gets no thanks here, because at this point it is ordered
   * but not yet paid.
   */
  protected pay(project: DonateProject): Promise<boolean> {
    const isOnline = this.#channel() === 'gateway';
    return this.form.submit({
      rules: [({ values }) => amountFault(values.amount)],
      send: ({ values }) => this.#send(project, values as Gift),
      toast: isOnline ? undefined : 'DONATE_PROJECTS.THANKS',
      announce: 'donateprojects',
      log: [SOURCE, 'pay'],
      // An online gift yields true without navigating, as the gateway has taken over. Otherwise
      // the person goes back.
      exit: () => isOnline || this.leave(),
    });
  }

  async #send({ _id, donate_project_name }: DonateProject, gift: Gift): Promise<void> {
    const channel = channelOf(gift.transaction_type);
    // The form holds a donor from loading even if the field is hidden, so it is left out
    // explicitly for the gateway.
    const user_profile = channel === 'gateway' ? undefined : gift.user_profile;
    // The request key joins what makes this gift distinct: cash of 50 in currency 7 for person 9
    // gives `<visit>-cash-50-7-9`. Online the last part is empty, so the key ends in a dash.
    // Changing the amount, channel, currency or donor makes a new key.
    const order: DonationOrder = {
      ...detailsOf(gift),
      transaction_type: gift.transaction_type,
      user_profile,
      donate_project: { donate_project_id: _id, donate_project_name },
      request_key: [this.#visit, channel, gift.amount, gift.currency.lookup_id, user_profile?.user_profile_id].join(
        '-',
      ),
    };
    // The order has to come first, since its reply is what the gateway needs to take the payment.
    const reply = await this.#projects.generateCheckSum(order);
    if (channel === 'gateway') await this.#gateway.pay(reply);
  }

  /**
   * Returns a text for the form's error, empty if the amount is fine. A blank amount gets the
   * field's name followed by the message, both already translated.
   */
  #amountfunction({ values: { amount } }: FormContext<Gift>): string {
    const blank = ['COMMON_FIELDS.AMOUNT', 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK'];
    return amount ? (amountFault(amount) ?? '') : blank.map((key) => String(this.#texts.instant(key))).join('');
  }

  /**
   * The project is read first, because its enterprise is needed for the two lookups that then run
   * side by side.
   */
  async #getRecordById(id: string) {
    try {
      const project = await this.#projects.get(id);
      const { enterprise_id } = project.enterprise;
      const [types, hasGateway] = await Promise.all([
        this.#configuration.lookupOptions('TRANSACTION_TYPES', '', enterprise_id),
        this.#gateway.available(enterprise_id),
      ]);
      const gettransactionsEnabled = mayChooseTransaction(project, session);
      // With a free choice the first type is preselected. Otherwise it has to be the type that
      // leads to the gateway, which may not be among the options.
      const transaction_type = gettransactionsEnabled ? types[0] : types.find((type) => channelOf(type) === 'gateway');
      const { f_name = '', l_name = '' } = session.user ?? {};
      const user_profile = { user_profile_id: session.me, f_name, l_name };
      // Must happen before the return, as the layout reads the type from the form. If no type was
      // found, one with just a name stands in.
      this.form.load({
        transaction_type: transaction_type ?? { lookup_name: 'PAYMENT' },
        currency: project.currency,
        user_profile,
      });
      return { project, types, hasGateway: hasGateway && !!transaction_type, gettransactionsEnabled };
    } catch (error) {
      // Logged and thrown on, so that the resource enters its error state and the page offers a
      // retry.
      this.#logger.setLoggerError(SOURCE, 'getRecordById', error);
      throw error;
    }
  }
}
