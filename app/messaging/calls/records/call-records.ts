/*
 * Describes call records to the framework that draws their list and view pages: fields, actions,
 * columns, tabs and data source. The helpers at the top turn a record into the words shown, and
 * the list cells, the picture and the status field share them. Several callbacks call inject(), so
 * they have to be run in an injection context. The list fetches through the call record service
 * and takes its live changes from the notifications.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { callRecord, type CallRecord } from '../../../../domain/messaging/call-record.ts';
import { idOf, othersToRing } from '../../../../domain/messaging/call-rules.ts';
import { fullName, pictureOf } from '../../../../domain/records/person.ts';
import { CallrecordService } from '../../../core/calls/callrecord-service.ts';
import { PushTokens } from '../../../core/platform/push-tokens.ts';
import { session } from '../../../core/session/session.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind, type PageContext } from '../../../framework/kinds/kind.ts';
import { stateCell } from '../../../framework/table/record-state.ts';
import { RowContexts } from '../../../framework/table/row-contexts.ts';
import { NotificationService } from '../../../notifications/index.ts';
import { callAddress, CallRinger } from '../call-ringer.ts';
import { CallTimePipe } from '../call-time.pipe.ts';

const callsAreOn = () => inject(RowContexts).now().voiceCalling;
const othersIn = ({ participants }: CallRecord, me: number) =>
  participants.filter((one) => idOf(one) !== me).map((one) => one.user_profile_id);
/**
 * A missed call shows as missed whatever its status: COMPLETED with missed_by set gives 'MISSED',
 * without it 'COMPLETED'.
 */
const standing = ({ status, missed_by }: CallRecord) => (missed_by ? 'MISSED' : status);
const statusOf = (call: CallRecord) => inject(TranslateService).instant(`CALL.STATUSES.${standing(call)}`) as string;

/**
 * A group call lists the group and its people without the user, such as "Sales: Ann Lee, Bo Dahl";
 * other calls show partners as it stands.
 */
const namesIn = (call: CallRecord, { me }: PageContext<CallRecord>) =>
  call.group ? `${call.partners}: ${othersIn(call, me).map(fullName).join(', ')}` : call.partners;

const MISSED = { label: 'CALL.MISSED_CALLS', query: [['missed_calls', true]] } as const;
/**
 * Decides the order of the tabs. Under callrecords/list/missed_calls the missed calls come first
 * and open; otherwise all calls do, with the missed ones second. The two MISSED entries have
 * opposite conditions, so just one of them shows.
 */
const asksForMissed = ({ route }: PageContext<CallRecord>) => route.snapshot.paramMap.get('filter') === 'missed_calls';

export const callRecords = kind(callRecord, {
  title: 'COMMON_PAGE_TITLES.CALL_LOGS',
  recordTitle: 'COMMON_FIELDS.CALL',
  base: '/callrecords',
  paths: { list: '/callrecords/list' },
  module: 'callrecords',
  logAs: 'CallRecordsListComponent',
  fields: {
    initiated_user: shown('COMMON_FIELDS.CALLED_BY'),
    'group.group_name': { ...shown('COMMON_FIELDS.GROUP'), when: ({ record }) => !!record?.group },
    status: shown<CallRecord>('COMMON_FIELDS.STATUS', ({ record }) => (record ? statusOf(record) : '')),
    createdAt: shown<CallRecord>('COMMON_RECORD_HISTORY.STARTED', ({ record }) =>
      record ? new CallTimePipe().transform(record.createdAt) : '',
    ),
    duration: shown('COMMON_FIELDS.DURATION'),
    room: shown('COMMON_FIELDS.ROOM'),
    $participants: {
      title: 'COMMON_PAGE_TITLES.PARTICIPANTS',
      // Imported on demand, so the component's code loads only when the block is needed.
      block: () => import('./call-participants.component.ts').then((file) => file.CallParticipantsComponent),
    },
  },
  actions: {
    JOIN_CALL: {
      right: callsAreOn,
      icon: 'phone-volume',
      // An active call can be joined only while somebody in it is reachable.
      when: ({ status, participants }) => status === 'ACTIVE' && participants.some((one) => one.is_reachable),
      go: ({ room }) => callAddress(room),
      view: true,
    },
    VOIPCALL: {
      right: callsAreOn,
      label: 'CALL.CALL_AGAIN',
      sheet: false,
      run: (call) => inject(CallRinger).callintiate(call),
      // The counterpart of joining: the call is no longer active, and at least one other person is
      // left to ring.
      when: ({ status, participants }, { me }) => status !== 'ACTIVE' && othersToRing(participants, me).length > 0,
      view: true,
    },
    VIEW: {},
  },
  list: {
    columns: 'getCallRecordsHeaders',
    cells: {
      participants: namesIn,
      // The text is translated, but the state passed beside it is a fixed word: COMPLETED becomes
      // ENDED, while MISSED and others pass unchanged.
      status: (call) => stateCell(statusOf(call), standing(call).replace('COMPLETED', 'ENDED')),
    },
    lines: ['participants', ['status', 'duration'], 'createdAt'],
    // Shows the first participant other than the user, also for a group.
    picture: (call) => pictureOf(othersIn(call, session.me)[0]),
    // A list opens on its first tab.
    tabs: [
      { ...MISSED, when: asksForMissed },
      { label: 'COMMON_FIELDS.ALL', query: [] },
      { ...MISSED, when: (context) => !asksForMissed(context) },
    ],
    rowPage: 'Callrecords',
    empty: 'CALL.NO_CALLS',
    allEnterprises: true,
    header: {
      ALERTS: {
        label: 'CALL.TURN_ON_ALERTS',
        icon: 'bell',
        right: () => inject(PushTokens).mayAsk(),
        run: () => inject(PushTokens).ask(),
      },
    },
    fetch: ({ query }) => inject(CallrecordService).getAll(query),
    live: () => inject(NotificationService).changes(),
  },
  view: {},
});
