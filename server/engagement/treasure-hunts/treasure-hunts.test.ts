import { describe, expect, it } from 'vitest';
import type { TreasureHuntsPlayFile } from '../../../domain/engagement/treasure-hunts/play-file.ts';
import type { TreasureHuntClue } from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import type {
  Player,
  TreasureHuntUserNavigation as Run,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt-run.ts';
import type { TreasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.member');
const entered = await server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } });
const guest = new Visitor(server.address, entered.headers.get('token')!);
const sample = (await admin.list<TreasureHunt>('treasurehunts?type=list&search=founders')).rows[0]!;

const PAST = '2001-01-01T00:00:00.000Z';
const FUTURE = '2090-01-01T00:00:00.000Z';
const HERE = { latitude: 10, longitude: 20 };

const clueOf = (hunt: TreasureHunt, name: string) => ({
  treasure_hunt_id: hunt._id,
  name,
  display_name: name,
  title: `Find ${name}`,
  visibility: { geo_coordinates: [10, 20], radius_meters: 30 },
  is_text_enabled: true,
  clue_key: `Open ${name}`,
});

async function newHunt(...names: string[]) {
  const hunt = await admin.post<TreasureHunt>('treasurehunts', {
    name: 'Orchard',
    display_name: 'Orchard',
    organizer: sample.organizer,
    facility: sample.facility,
    address: sample.address,
    start_datetime: FUTURE,
    end_datetime: '2091-01-01T00:00:00.000Z',
  });
  const ids: number[] = [];
  for (const name of names) ids.push((await admin.post('treasurehuntclues', clueOf(hunt, name)))._id);
  return { hunt, ids, start: () => admin.put(`treasurehunts/${hunt._id}`, { start_datetime: PAST }) };
}

const playFile = async (language = 'en') =>
  (await (
    await fetch(`${server.address}/assets/enterprises/1/treasure_hunts/${language}.json`)
  ).json()) as TreasureHuntsPlayFile;

async function played({ _id }: TreasureHunt): Promise<string> {
  const { tresureHuntObj, clues } = (await playFile())[_id]!;
  let names = '';
  for (let clue = clues[tresureHuntObj.initial_clue_id!]; clue; clue = clues[clue.next_clue_id!])
    names += clue.display_name;
  expect(Object.keys(clues)).toHaveLength(names.length);
  return names;
}

const change = async (by: Visitor, path: string, body: object) => (await by.ask('PATCH', path, body)).status;

describe('the chain of clues', () => {
  it('grows at its end, and leads past disabled and deleted clues', async () => {
    const { hunt, ids } = await newHunt('a', 'b', 'c', 'd');
    expect(await played(hunt)).toBe('abcd');
    await change(admin, `treasurehuntclues/${ids[2]}`, { is_enabled: false });
    expect(await played(hunt)).toBe('abd');
    await admin.remove(`treasurehuntclues/${ids[1]}`);
    expect(await played(hunt)).toBe('ad');
    await admin.remove(`treasurehuntclues/${ids[0]}`);
    expect(await played(hunt)).toBe('d');
    const { rows } = await admin.list<TreasureHuntClue>(`treasurehuntclues?type=list&treasure_hunt_id._id=${hunt._id}`);
    expect(rows.map(({ step }) => step)).toEqual([undefined, 1]);
  });

  it("takes no loop, no other hunt's clue and no clue that can't be solved", async () => {
    const { hunt, ids } = await newHunt('a', 'b', 'c');
    const last = `treasurehuntclues/${ids[2]}`;
    const refused = [
      { next_clue_id: ids[0] },
      { next_clue_id: ids[2] },
      { next_clue_id: sample.initial_clue_id },
      { treasure_hunt_id: sample._id },
      { is_gps_enabled: false, is_text_enabled: false },
      { clue_key: ' ' },
      { visibility: { geo_coordinates: [91, 0], radius_meters: 5 } },
    ];
    expect(await Promise.all(refused.map((body) => change(admin, last, body)))).toEqual([
      409, 409, 400, 400, 400, 400, 400,
    ]);
    expect(await change(admin, `treasurehunts/${hunt._id}`, { initial_clue_id: sample.initial_clue_id })).toBe(400);
    expect(await played(hunt)).toBe('abc');
  });

  it('needs a place only for clues that are found by their position', async () => {
    const { hunt } = await newHunt();
    const { visibility, ...byKey } = { ...clueOf(hunt, 'a'), is_gps_enabled: false };
    const post = async (more: object) => (await admin.ask('POST', 'treasurehuntclues', { ...byKey, ...more })).body;
    expect(await post({ is_gps_enabled: true })).toMatchObject({ field: 'visibility.geo_coordinates' });
    expect(await post({ clue_key: '' })).toMatchObject({ field: 'clue_key' });
    expect(await post({})).toMatchObject({ display_name: 'a' });
    expect(await played(hunt)).toBe('a');
  });

  it('is fixed from the start on, while texts can still be corrected', async () => {
    const { hunt, ids, start } = await newHunt('a', 'b');
    await start();
    const first = `treasurehuntclues/${ids[0]}`;
    expect([
      (await admin.ask('POST', 'treasurehuntclues', clueOf(hunt, 'c'))).status,
      (await admin.ask('DELETE', first)).status,
      await change(admin, first, { is_enabled: false }),
      await change(admin, first, { next_clue_id: null }),
      await change(admin, `treasurehunts/${hunt._id}`, { name: 'Other' }),
      await change(admin, first, { display_name: 'z' }),
    ]).toEqual([409, 409, 409, 409, 409, 200]);
    expect(await played(hunt)).toBe('zb');
  });
});

it('publishes translated texts, and neither keys nor people', async () => {
  const file = await playFile('sp');
  const { tresureHuntObj, clues } = file[sample._id]!;
  expect(tresureHuntObj.display_name).toBe('La ruta de los fundadores');
  expect(clues[sample.initial_clue_id!]!.next_clue_details!.display_name).toBe('Bajo los aros');
  expect(JSON.stringify(file)).not.toMatch(/clue_key|f_name/);
});

it('is extended by its organizer alone, while it runs, to an end after its start', async () => {
  const { hunt, start } = await newHunt();
  const extend = (by: Visitor, end_datetime = FUTURE) =>
    change(by, `treasurehunts/${hunt._id}?action=extend`, { end_datetime });
  expect(await extend(admin, '2092-01-01T00:00:00.000Z')).toBe(409);
  await start();
  const office = await server.signIn('ridge.office');
  expect([await extend(office), await extend(admin, PAST), await extend(admin, ''), await extend(admin)]).toEqual([
    409, 400, 400, 200,
  ]);
  expect(await admin.get(`treasurehunts/${hunt._id}`)).toMatchObject({ end_datetime: FUTURE, address: sample.address });
});

describe('a run', () => {
  it("goes clue by clue, each with its proof, by the server's clock", async () => {
    const { hunt, ids, start } = await newHunt('a', 'b');
    const begin = () => member.ask('POST', 'treasurehuntruns', { treasure_hunt_id: hunt._id, start_datetime: FUTURE });
    expect((await begin()).status).toBe(409);
    await start();
    const twins = await Promise.all([begin(), begin()]);
    const made = twins.filter(({ status }) => status < 300);
    expect(made).toHaveLength(1);
    const path = `treasurehuntruns/${(made[0]!.body as Run)._id}`;
    const arrive = (by: Visitor, ...user_navigated_clues: object[]) =>
      change(by, path, { user_navigated_clues, duration: -5, end_datetime: PAST });
    const [a, b] = [
      { clue_id: ids[0], key: ' OPEN  a', reached_datetime: PAST },
      { clue_id: ids[1], position: HERE },
    ];
    expect([
      await arrive(member, b),
      await arrive(member, { clue_id: ids[0] }),
      await arrive(member, { clue_id: ids[0], key: 'Open b', position: { ...HERE, latitude: 10.001 } }),
      await arrive(admin, a),
      await arrive(member, a),
      await arrive(member),
    ]).toEqual([400, 400, 400, 403, 200, 200]);
    expect(await member.get(path)).not.toHaveProperty('end_datetime');
    // Others learn how many are here, and later who has finished.
    const runs = `treasurehuntruns?type=list&treasure_hunt_id=${hunt._id}`;
    const seen = async (query = '') => (await admin.list<Run>(runs + query)).rows;
    const own = (await member.list<Run>(runs)).rows[0]!.user_profile_id as Player;
    expect([(await seen())[0], await seen(`&user_profile_id=${own._id}`)]).toEqual([
      expect.not.objectContaining({ user_profile_id: expect.anything() }),
      [],
    ]);

    await arrive(member, a, b);
    expect(await seen()).toMatchObject([{ user_profile_id: own }]);
    expect((await seen())[0]!.user_navigated_clues).toEqual(ids.map((clue_id) => ({ clue_id })));
    expect((await admin.ask('GET', `${runs}&sort=user_navigated_clues.reached_datetime$1`)).status).toBe(400);
    const run = await member.get<Run>(path);
    expect(run.user_navigated_clues).toEqual([
      { clue_id: ids[0], reached_datetime: expect.not.stringContaining(PAST) },
      { clue_id: ids[1], reached_datetime: run.end_datetime },
    ]);
    expect(run.duration).toBe(Math.floor((Date.parse(run.end_datetime!) - Date.parse(run.start_datetime)) / 1000));
    await arrive(member, a, b);
    expect(await member.get(path)).toMatchObject({ end_datetime: run.end_datetime });
  });

  it('shows its player to members only; guests still have their keys checked', async () => {
    const runs = `treasurehuntruns?type=list&treasure_hunt_id=${sample._id}`;
    expect((await member.list<Run>(runs)).rows[0]!.user_profile_id).toMatchObject({ f_name: 'Arjun', l_name: 'Nair' });
    expect((await guest.list<Run>(runs)).rows[0]).not.toHaveProperty('user_profile_id');
    const restore = await setRights(admin, 'ENTERPRISE_END_USER', { TREASURE_HUNTS: false });
    expect((await member.list<Run>(runs)).rows).toEqual([]);
    await restore();
    const { hunt, ids, start } = await newHunt('a');
    const check = (key: unknown) =>
      guest.ask('PATCH', `treasurehunts/${hunt._id}?action=checkKey`, { clue_id: ids[0], key });
    expect((await check('Open a')).status).toBe(409);
    await start();
    const replies = await Promise.all(['open a', 'open', undefined].map(check));
    expect(replies.map(({ body }) => body)).toEqual([true, false, false].map((is_valid) => ({ is_valid })));
  });
});
