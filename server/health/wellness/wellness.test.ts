import { expect, it } from 'vitest';
import type { WellnessElement } from '../../../domain/health/wellness-element.ts';
import type { WellnessElementSetting } from '../../../domain/health/wellness-element-setting.ts';
import type { WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [platform, admin, member, harbour] = await Promise.all(
  ['super.admin', 'ridge.admin', 'ridge.member', 'harbour.admin'].map((account) => server.signIn(account)),
);
type Element = WellnessElement & { _id: number };
const elements = async (person = admin!) => (await person.list<Element>('wellnesselements?type=list')).rows;
const named = async (name: string) => (await elements()).find((one) => one.wellness_element_name === name)!;
const reading = async (name: string, value: unknown, more: object = {}) => ({
  wellness_element: { wellness_element_id: (await named(name))._id },
  value,
  ...more,
});

it('lists what devices and boards look up by name on the first page', async () => {
  const { rows } = await member!.list<Element>('wellnesselements?skip=1&limit=10&type=list');
  expect(rows.map((one) => one.wellness_element_name)).toEqual(
    expect.arrayContaining(['Heart Rate', 'Blood Pressure', 'Steps', 'Distance Covered', 'Calories', 'WHISTLES']),
  );
});

it('gives an element its code, and lets neither that nor its name change', async () => {
  const { wellness_element_type } = await named('Steps');
  const common = { wellness_element_short_name: 'Nap', unit_of_measure: 'min', wellness_element_type };
  const made = await admin!.post<Element>('wellnesselements', { ...common, wellness_element_name: 'Nap  time' });
  expect(made).toMatchObject({ wellness_element_code: 'NAP__TIME', is_enabled: true });
  const renamed = { wellness_element_name: 'Sleep', wellness_element_code: 'X', unit_of_measure: 'h' };
  expect(await admin!.put(`wellnesselements/${made._id}`, renamed)).toMatchObject({
    wellness_element_name: 'Nap  time',
    wellness_element_code: 'NAP__TIME',
    unit_of_measure: 'h',
  });
  expect((await elements(harbour)).some(({ _id }) => _id === made._id)).toBe(false);
});

it("switches the platform's elements for one enterprise alone", async () => {
  const { _id, enterpriseObj } = (await named('Calories')) as Element & { enterpriseObj: { enterprise: object } };
  await admin!.ask('PATCH', `wellnesselements/${_id}`, { is_enabled: false, enterprise: enterpriseObj.enterprise });
  const states = [admin, harbour].map(
    async (person) => (await person!.get<Element>(`wellnesselements/${_id}`)).is_enabled,
  );
  expect(await Promise.all(states)).toEqual([false, true]);
  expect((await platform!.get<Element>(`wellnesselements/${_id}?enterprise_id=1`)).is_enabled).toBe(false);
  const ofRidge = 'wellnesselements?type=list&enterprises.enterprise.enterprise_id=1';
  const seen = (await platform!.list<Element>(ofRidge)).rows.map((one) => [one._id, one.is_enabled]);
  expect(seen).toContainEqual([_id, false]);
});

it('keeps readings to their owner and to those with the right', async () => {
  const own = await member!.post<WellnessTransaction & { _id: number }>(
    'wellnesstrx',
    await reading('Heart Rate', '72', { user_profile_id: 1, source: { source_name: 'Band', secret: 1 } }),
  );
  expect(own).toMatchObject({ value: 72, f_name: 'Maya', source: { source_name: 'Band' } });
  expect(own.source).not.toHaveProperty('secret');
  const coach = await server.signIn('ridge.coach');
  expect((await coach.ask('GET', `wellnesstrx/${own._id}`)).status).toBe(403);
  const seen = (await coach.list<WellnessTransaction>('wellnesstrx?type=list&limit=100')).rows;
  expect(new Set(seen.map((one) => one.f_name))).toEqual(new Set(['Clara']));
  expect(await admin!.get(`wellnesstrx/${own._id}`)).toMatchObject({ value: 72 });
  expect((await harbour!.ask('GET', `wellnesstrx/${own._id}`)).status).toBe(404);
});

it("lets those with the right add anybody's reading, which that person can't change, but no cheers", async () => {
  type Reading = WellnessTransaction & { _id: number };
  const { rows } = await member!.list<Reading>('wellnesstrx?type=list&limit=100');
  // Shared at a match.
  const { _id: shared, user_profile_id } = rows.find(({ created_by }) => !created_by)!;
  const added = await admin!.post<Reading>('wellnesstrx', await reading('Steps', 8000, { user_profile_id }));
  expect(added).toMatchObject({ user_profile_id, f_name: 'Maya', object: { enterprise: { enterprise_id: 1 } } });
  const change = async (id: number) => (await member!.ask('PUT', `wellnesstrx/${id}`, { value: 90 })).status;
  expect([await change(shared), await change(added._id)]).toEqual([200, 403]);
  expect((await admin!.ask('POST', 'wellnesstrx', await reading('CHEERS', 50))).status).toBe(400);
  const offered = await admin!.get<{ NAME: string }[]>('wellnesselements?type=drop&search=&byHand=true');
  expect(offered.map(({ NAME }) => NAME)).toContain('Steps');
  expect(offered.map(({ NAME }) => NAME)).not.toContain('CHEERS');
});

it('keeps what a reading belongs to when its value is corrected', async () => {
  const [event] = await admin!.get<{ ID: number }[]>('events?type=drop');
  const object = { iot_event: { iot_event_id: event!.ID } };
  const made = await member!.post<WellnessTransaction & { _id: number }>(
    'wellnesstrx',
    await reading('Blood Pressure', '118.5:79', { object }),
  );
  expect(made.value).toBe('118.5:79');
  const sent = {
    object: { enterprise: { enterprise_id: 1 } },
    wellness_element: made.wellness_element,
    value: '118:79',
  };
  expect(await admin!.put(`wellnesstrx/${made._id}`, sent)).toMatchObject({ value: '118:79', f_name: 'Maya', object });
});

it('neither offers nor takes what the enterprise has switched off, by the element or by its setting', async () => {
  const coach = await server.signIn('ridge.coach');
  const offered = async () =>
    (await admin!.get<{ NAME: string }[]>('wellnesselements?type=drop&byHand=true')).map(({ NAME }) => NAME);
  const { _id, enterpriseObj } = (await named('Steps')) as Element & { enterpriseObj: { enterprise: object } };
  const { rows: settings } = await admin!.list<WellnessElementSetting>('wellnesselementconfigurations?type=list');
  const bloodPressure = settings.find((one) => one.wellness_element.wellness_element_name === 'Blood Pressure')!;
  expect(await offered()).toEqual(expect.arrayContaining(['Steps', 'Blood Pressure', 'Nap  time']));

  const switchAll = async (is_enabled: boolean) => {
    await admin!.ask('PATCH', `wellnesselements/${_id}`, { is_enabled, enterprise: enterpriseObj.enterprise });
    await admin!.ask('PATCH', `wellnesselementconfigurations/${bloodPressure._id}`, { is_enabled });
  };
  await switchAll(false);
  for (const name of ['Steps', 'Blood Pressure']) {
    expect(await offered()).not.toContain(name);
    expect(await coach.ask('POST', 'wellnesstrx', await reading(name, 70))).toMatchObject({
      status: 400,
      body: { field: 'wellness_element', text: 'WELLNESS_ELEMENTS.SWITCHED_OFF' },
    });
  }
  // Without a setting, an element is on.
  await coach.post('wellnesstrx', await reading('Nap  time', 20));
  await switchAll(true);
  await coach.post('wellnesstrx', await reading('Steps', 70));
});

it('dates a reading anew when the device renews it, and not when its value is corrected', async () => {
  const codes = await admin!.get<{ _id: number; lookup_name: string }[]>(
    'lookupcodes?type=drop&lookupType.lookup_type_name=WELLNESS_ELEMENT_TRX_TYPES',
  );
  const { _id: lookup_id, lookup_name } = codes.find((one) => one.lookup_name === 'AUTOMATED')!;
  const automated = { entry_mode: { lookup_id, lookup_name } };
  const made = await member!.post<WellnessTransaction>('wellnesstrx', await reading('Heart Rate', 70, automated));
  const change = (body: object) => member!.put<WellnessTransaction>(`wellnesstrx/${made._id}`, body);
  expect(await change({ value: 71 })).toMatchObject({ value: 71, captured_time: made.captured_time });
  const renewed = await change({ ...automated, value: 72 });
  expect(renewed.value).toBe(72);
  expect(renewed.captured_time > made.captured_time).toBe(true);
});

it.each(['--', ' ', '7,200', '5 km', -4, 2_000_000])('refuses %j as a reading', async (value) => {
  expect((await member!.ask('POST', 'wellnesstrx', await reading('Heart Rate', value))).status).toBe(400);
});

it('has one setting for each element', async () => {
  const wellness_element = { wellness_element_id: (await named('Heart Rate'))._id };
  const [first, again] = [30, 90].map((data_sync_frequency_in_sec) => ({
    wellness_element,
    settings: { data_sync_frequency_in_sec },
  }));
  const made = await admin!.post<WellnessElementSetting>('wellnesselementconfigurations', first!);
  expect(await admin!.post('wellnesselementconfigurations', again!)).toMatchObject({ ...again, _id: made._id });
  expect((await member!.ask('POST', 'wellnesselementconfigurations', again!)).status).toBe(403);
});

it('gives each day the highest of its growing sums, however much else was measured', async () => {
  const keep = async (name: string, value: unknown) => member!.post('wellnesstrx', await reading(name, value));
  for (const steps of [31_000, 32_500, 900]) await keep('Steps', steps);
  await keep('Distance Covered', 21.5);
  await keep('Blood Pressure', '120:80');
  await keep('Heart Rate', 33_000);
  const at = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();
  expect(await member!.get(`wellnesstrx?type=days&starts=${at(-1)},${at(1)}`)).toEqual({
    days: [expect.objectContaining({ steps: 32_500, distance: 21.5 }), {}],
    newest: { HR: expect.objectContaining({ value: 33_000 }), BPM: expect.objectContaining({ value: '120:80' }) },
  });
  expect((await member!.ask('GET', 'wellnesstrx?type=days&starts=soon')).status).toBe(400);
});
