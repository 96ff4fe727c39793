import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { sportsIndex } from '../../../domain/sports/teams/sports-index.ts';
import { AuthService } from '../rest/auth-service.ts';
import { RecordLookups } from './record-lookups.ts';
import { RecordTexts } from './record-texts.ts';
import { importFault } from './spreadsheets.ts';

let asked: string[];
let reply: unknown;

beforeEach(() => {
  localStorage.clear();
  asked = [];
  reply = [];
  const read = async (path: string) => {
    asked.push(path.replace('api/v1/', ''));
    return reply;
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [{ provide: AuthService, useValue: { read } }],
  });
});

test.for([
  ['a record', ['crm_accounts', '', 7], 'crmaccounts/7'],
  ['people', ['users', 'an', '', 3], 'userprofiles?type=drop&search=an&enterprise.enterprise_id=3'],
  ['clients', ['work_clients', '', '', 3], 'clients?type=drop&search=&enterprise.enterprise_id=3'],
  ['reservations', ['reservations', '', '', 3], 'facilityreservations?type=drop&search=&enterprise.enterprise_id=3'],
  ['all enterprises', ['enterprises', 'a b&c', '', 0], 'enterprises?type=drop&search=a%20b%26c&isadmin=true'],
  ['one enterprise', ['enterprises', '', '', 12], 'enterprises?type=drop&search=&_id=12'],
] as const)('%s are looked up where they are kept', async ([, given, path]) => {
  await TestBed.inject(RecordLookups).getObjectName(...(given as unknown as [string, string, string, string]));
  expect(asked.map((one) => one.toLowerCase())).toEqual([path.toLowerCase()]);
});

test('the enterprise that a person works in stands among its children', async () => {
  localStorage.setItem(
    storageKeysEnum.SELECTED_ENTERPRISE_OBJ,
    JSON.stringify({ enterprise_id: 1, enterprise_name: 'Ridge School', short_name: 'Ridge' }),
  );
  reply = [
    { ID: 2, short_name: 'Lakeside' },
    { ID: 5, short_name: 'Valley' },
  ];
  const children = await TestBed.inject(RecordLookups).getChildEnterprises(1);
  expect(children.map(({ ID, short_name }) => `${ID} ${short_name}`)).toEqual(['2 Lakeside', '1 Ridge', '5 Valley']);
  reply = undefined;
  expect(await TestBed.inject(RecordLookups).getChildEnterprises(1)).toEqual([]);
});

test('linked records, contacts and sports are named, and lead to their pages', () => {
  const texts = new RecordTexts();
  expect(
    texts.getUrlandNameFromObj({ OBJECT_TYPE: 'ORDERS', OBJECT_ID: 4, orderObj: { ORDER_NUMBER: 'A-1' } }),
  ).toEqual(['orders/4/order-view', 'A-1']);
  expect([
    texts.getUrlandNameFromObj({ OBJECT_TYPE: 'INVOICES', OBJECT_ID: 4 }),
    texts.getUrlandNameFromObj({ OBJECT_TYPE: 'OTHER', OBJECT_ID: 4 }),
  ]).toEqual([['invoices/4/invoice-view', '4'], []]);
  expect([
    texts.getContactName({ CONTACT_LAST_NAME: 'Rao' }),
    texts.getContactName({
      CONTACT_LAST_NAME: 'Rao',
      CONTACT_TITLE: 1,
      contTitle: { NAME: 'Dr' },
      CONTACT_FIRST_NAME: 'Nisha',
    }),
  ]).toEqual(['Rao', 'Rao, Dr Nisha']);
  const sports = sportsIndex([
    { _id: 3, sport: { sport_name: 'AMERICAN_FOOTBALL' } },
    { _id: 4, sport: { sport_name: 'SOFTBALL' } },
  ]);
  expect([sports['3']!.pathsJson?.team, sports['4']!.pathsJson]).toEqual([
    'sports/americanfootballteamview/',
    undefined,
  ]);
});

test('only workbooks can be imported', () => {
  const file = (type: string) => new File([''], 'a', { type });
  expect([undefined, file('text/csv'), file('application/vnd.ms-excel')].map(importFault)).toEqual([
    'COMMON_VALIDATION_MESSAGES.VALID_FILE_SELECT',
    'COMMON_VALIDATION_MESSAGES.VALID_FILETYPE',
    undefined,
  ]);
});
