/*
 * Holds the fields and form settings that proximity and beacon messages share. The message type
 * steers the content: it decides which file field a form shows and whether a title survives a
 * change of type. Validity is a time window that shows each moment with its time zone, and the
 * form settings pass a picked file on for upload.
 */
import { inject } from '@angular/core';
import type { ProximityMessage } from '../../../domain/messaging/proximity-message.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { timeWindow } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { FormDeclaration, KindLayout } from '../../framework/forms/form-declaration.ts';

type Context = FormContext<ProximityMessage>;

/**
 * 1440, a day in minutes, given to the time window as its length.
 */
const DAY = 24 * 60;

/**
 * An empty string until a type is chosen, so the comparisons below simply fail instead of
 * throwing.
 */
const typeOf = ({ values }: Context) => values.message_type?.lookup_name ?? '';
const isPlayed = (context: Context) => ['AUDIO', 'VIDEO'].includes(typeOf(context));

const withZone = (name: 'start_datetime' | 'end_datetime') => ({
  // Puts the code of the user's time zone behind the formatted moment, since a time alone wouldn't
  // tell which zone it is meant in.
  text: ({ values }: Context) => {
    const dates = inject(DatesService);
    return `${dates.dbTimezoneFormatWithHours(values[name])} ${dates.getLoginUserTimeZoneDateFormat().timeZoneCode}`;
  },
});

/** What proximity and beacon messages have in common. */
export const contentFields: KindLayout<ProximityMessage> = {
  message_type: {
    label: 'NEW_VARIABLES.MESSAGE_TYPE',
    pick: 0,
    clears: ['message_file_path', '$message_file_path'],
    // Typed anew only when editing: a change from TEXT to IMAGE empties the title, while on a new
    // message it stays. Undefined leaves the values alone.
    changed: (context) => (context.mode === 'edit' && typeOf(context) !== 'TEXT' ? { message_title: '' } : undefined),
  },
  message_title: { label: 'NEW_VARIABLES.TITLE' },
  message_file_path: {
    label: 'COMMON_BUTTONS.BUTTON_IMAGE',
    in: ['create', 'edit'],
    control: 'image',
    frame: 'free',
    wide: true,
    // Images have this field on forms, audio and video the next one; a text message has neither.
    when: (context) => typeOf(context) === 'IMAGE',
  },
  $message_file_path: {
    label: 'COMMON_BUTTONS.BUTTON_FILE',
    // Imported when needed, so the media component isn't loaded along with the declaration.
    control: () => import('./message-media.component.ts').then((file) => file.MessageMediaComponent),
    readsItself: true,
    wide: true,
    // Viewing goes by the stored file name, whatever the type, so images appear here too. On forms
    // the type decides, because a new message has no stored file yet.
    when: (context) => (context.mode === 'view' ? !!context.values.message_file_name : isPlayed(context)),
  },
};

export const validityFields = timeWindow<ProximityMessage>({
  start: 'start_datetime',
  end: 'end_datetime',
  length: DAY,
  zone: true,
  fields: {
    $zone: { section: 'PROXIMITY_MESSAGES.VALIDITY' },
    start_datetime: { section: 'PROXIMITY_MESSAGES.VALIDITY', view: withZone('start_datetime') },
    end_datetime: {
      section: 'PROXIMITY_MESSAGES.VALIDITY',
      view: withZone('end_datetime'),
      // A message may be for one moment.
      check: undefined,
    },
  },
});

export const messageForm: FormDeclaration<ProximityMessage> = {
  // Only a File picked in this session is passed on. An untouched or emptied field gives no entry
  // at all.
  files: ({ values: { $message_file_path: file } }): Record<string, File> =>
    file instanceof File ? { messageFile: file } : {},
};
