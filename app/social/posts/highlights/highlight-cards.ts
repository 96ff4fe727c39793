/*
 * Turns an entry of the highlights into a card that the carousel can show without knowing what
 * kind of record is behind it. `of` picks the reader by page name; each reader fetches the record,
 * gives undefined when it isn't open to the reader now, and otherwise fills in texts, facts and
 * the address behind the button. Polls and surveys need a second request to learn whether the
 * person can still take part. A failure to read the record itself is thrown to the caller, which
 * tells refusals from other errors.
 */
import { inject, Injectable } from '@angular/core';
import type { LookupRef } from '../../../../domain/records/references.ts';
import {
  eventOffer,
  isActive,
  isRunning,
  organizes,
  type HighlightedEvent,
  type HighlightedSurvey,
  type HighlightEntry,
  type Scheduled,
} from '../../../../domain/social/posts/highlights.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { Screen } from '../../../core/screen.ts';
import { session } from '../../../core/session/session.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';

/**
 * Finished data: times, amounts and addresses are worked out when the card is made and don't
 * follow later changes.
 */
export interface HighlightCard {
  /** A text key, like `button` and each fact's `label`. */
  readonly kind: string;
  readonly icon: string;
  /**
   * A whole CSS border value, with width and style, not just a colour.
   */
  readonly cardBorderColor: string;
  readonly title: string;
  readonly picture?: string;
  readonly facts: readonly { readonly label: string; readonly value: string | number }[];
  readonly button: string;
  /**
   * A path within the app. The carousel gives it to the router unchanged, after the account gate
   * when `needsAccount` is set.
   */
  readonly url: string;
  /** The button takes part, which guests can't. */
  readonly needsAccount: boolean;
  /** The registration that the event's page makes when it opens. */
  readonly status?: 'ACTIVE' | 'REQUESTED';
}

interface Poll extends Scheduled {
  readonly poll_name: string;
  readonly poll_image_path?: string;
  readonly poll_image_name?: string;
}

interface DonationProject {
  readonly donate_project_name: string;
  readonly donate_project_status?: LookupRef;
  readonly target_date: string;
  readonly target_amount: number;
  readonly amount_donated?: number;
}

/**
 * Keyed by the answers of eventOffer, as is the table below; a new kind of offer needs an entry in
 * both.
 */
const EVENT_BUTTONS = { accept: 'BUTTON_ACCEPT_INVITE', register: 'BUTTON_REGISTER', view: 'BUTTON_VIEW' } as const;
/**
 * `view` has no status, so opening such an event hands no registration to its page.
 */
const EVENT_STATUSES = { accept: 'ACTIVE', register: 'REQUESTED', view: undefined } as const;
const ACCENT_BORDER = '5px solid var(--accent-color)';

/** Reads a highlighted record and makes its card; nothing when it doesn't qualify for the reader. */
@Injectable({ providedIn: 'root' })
export class HighlightCards {
  readonly #rest = inject(AuthService);
  readonly #dates = inject(DatesService);
  readonly #forms = inject(TextForms);
  readonly #media = inject(MediaUrls);
  readonly #isPhone = inject(Screen).phoneWindow;

  /**
   * Undefined makes the carousel drop the entry and go on to the next, so an unknown page name
   * does no harm. Polls and projects each come under two names.
   */
  async of({ object_type_obj, object_name_obj: { ID } }: HighlightEntry): Promise<HighlightCard | undefined> {
    switch (object_type_obj.page_name) {
      case 'EVENTS':
        return this.#eventData(ID);
      case 'POLL':
      case 'POLLS':
        return this.#pollsData(ID);
      case 'SURVEYS':
        return this.#getSurveyData(ID);
      case 'PROJECTS':
      case 'DONATE_PROJECTS':
        return this.#getProjectsData(ID);
      default:
        return undefined;
    }
  }

  async #eventData(id: number): Promise<HighlightCard | undefined> {
    const event = await this.#read<HighlightedEvent>(`events/${id}`);
    // The offer decides the button, the status, the need for an account and whether the closing
    // time is listed. No offer means no card.
    const offer = eventOffer(event);
    if (!offer) return undefined;
    // A missing count is shown as 0.
    const { count_active_registrations: count = 0, registration_close_datetime: closes } = event;
    // Only exactly 1 takes the singular; 0 takes the plural.
    const registrations =
      count === 1 ? 'NEW_LANGUAGE_VARIABLES.REGISTRATION' : 'COMMON_PAGE_TITLES.EVENT_REGISTRATIONS';
    return {
      kind: 'POSTS.HIGHLIGHT_EVENT',
      icon: 'calendar-day',
      cardBorderColor: '5px solid #F86F6F',
      title: event.event_name,
      picture: this.#picture(event.event_image_path, event.event_image_name),
      facts: [
        this.#time('STARTS', event.start_datetime),
        ...(closes && offer !== 'view' ? [this.#time('REGISTER_BY', closes)] : []),
        { label: registrations, value: count },
      ],
      button: `COMMON_BUTTONS.${EVENT_BUTTONS[offer]}`,
      url: `/events/${id}/mobileview`,
      needsAccount: offer !== 'view',
      status: EVENT_STATUSES[offer],
    };
  }

  async #pollsData(id: number): Promise<HighlightCard | undefined> {
    const poll = await this.#read<Poll>(`polls/${id}`);
    // Checked before the second request, so a poll that isn't running costs one request only.
    if (!isRunning(poll, new Date())) return undefined;
    // Whether this person can vote. Only a literal true counts in the answer, but a failed request
    // counts as yes, so it neither loses the card nor hides the vote. The flag then sets button,
    // address and need for an account together.
    const voteEnable = await this.#read<{ result?: { data?: boolean } }>(`polls/${id}?type=verify`).then(
      ({ result }) => result?.data === true,
      () => true,
    );
    return {
      kind: 'POSTS.HIGHLIGHT_POLL',
      icon: 'square-poll-vertical',
      cardBorderColor: ACCENT_BORDER,
      title: poll.poll_name,
      picture: this.#picture(poll.poll_image_path, poll.poll_image_name),
      facts: [this.#time('ENDS', poll.end_datetime)],
      button: voteEnable ? 'COMMON_BUTTONS.BUTTON_VOTE' : 'COMMON_BUTTONS.BUTTON_VIEW',
      url: `/polls/polls/${id}/${voteEnable ? 'vote' : this.#view()}`,
      needsAccount: voteEnable,
    };
  }

  async #getSurveyData(id: number): Promise<HighlightCard | undefined> {
    const survey = await this.#read<HighlightedSurvey>(`surveys/${id}`);
    if (!isActive(survey.status) || !isRunning(survey, new Date())) return undefined;
    // Organizers can respond without being checked: `||` skips the request for them. For others a
    // failed check counts as yes, as with polls, but here the flag sits directly in `data`, not in
    // `result.data`.
    const respondEnable =
      organizes(survey, { userId: session.userId, profileId: session.me }) ||
      (await this.#read<{ data?: boolean }>(`surveys/${id}?type=verify`).then(
        ({ data }) => data === true,
        () => true,
      ));
    return {
      kind: 'POSTS.HIGHLIGHT_SURVEY',
      icon: 'clipboard-list',
      cardBorderColor: ACCENT_BORDER,
      title: survey.survey_name,
      picture: this.#picture(survey.survey_image_path, survey.survey_image_name),
      facts: [this.#time('ENDS', survey.end_datetime)],
      button: respondEnable ? 'COMMON_BUTTONS.BUTTON_RESPOND' : 'COMMON_BUTTONS.BUTTON_VIEW',
      url: `/surveys/surveys/${id}/${respondEnable ? 'response' : this.#view()}`,
      needsAccount: respondEnable,
    };
  }

  /**
   * Unlike polls and surveys, a project is judged by its status alone; the target date is shown
   * but not compared with today.
   */
  async #getProjectsData(id: number): Promise<HighlightCard | undefined> {
    const project = await this.#read<DonationProject>(`donateprojects/${id}`);
    if (!isActive(project.donate_project_status)) return undefined;
    // The order matters for the joined text, which reads donated, then target. With nothing
    // donated and a target of 5000, the formatted 0 stands before the formatted 5000.
    const amounts = [project.amount_donated ?? 0, project.target_amount].map((one) =>
      this.#forms.numberWithCommas(one),
    );
    // Kept apart because its value is extended below with the name of the session's time zone,
    // while the label stays.
    const ends = this.#time('ENDS', project.target_date);
    return {
      kind: 'POSTS.HIGHLIGHT_PROJECT',
      icon: 'hand-holding-heart',
      cardBorderColor: '5px solid #F78207',
      title: project.donate_project_name,
      facts: [
        { label: 'POSTS.HIGHLIGHT_DONATED', value: amounts.join(' / ') },
        { ...ends, value: `${ends.value} ${session.timeZone?.lookup_name ?? ''}` },
      ],
      button: 'COMMON_BUTTONS.BUTTON_DONATE',
      url: `/donateprojects/donateprojects/${id}/${this.#view()}`,
      needsAccount: false,
    };
  }

  /**
   * Read when the card is made, so a card already made keeps its address if the window changes
   * size.
   */
  #view(): string {
    return this.#isPhone() ? 'mobileview' : 'view';
  }

  /**
   * Both parts are needed; with either missing or empty the card has no picture.
   */
  #picture(path?: string, name?: string): string | undefined {
    return path && name ? this.#media.imageManipulation(path, name) : undefined;
  }

  /**
   * Takes the last part of the text key: "ENDS" gives "POSTS.HIGHLIGHT_ENDS".
   */
  #time(label: string, time: string) {
    return { label: `POSTS.HIGHLIGHT_${label}`, value: this.#dates.dbTimezoneFormatWithHours(time) };
  }

  /**
   * `T` is the caller's claim about the answer; nothing here checks its shape.
   */
  #read<T>(path: string): Promise<T> {
    return this.#rest.read<T>(`api/v1/${path}`, { fresh: true });
  }
}
